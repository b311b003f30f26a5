/*
 * Works out the agreements of an enterprise and the policy documents of the provinces, and
 * registers the reports that print them. Nothing is stored: agreements follow from the signing
 * time and the clock, and documents from constant texts. An id therefore has to lead back to the
 * same paper, because the reports get only an id and a language and build the list again to find
 * it. The texts take their figures from the constants that they import, so a changed price or
 * limit shows up in the papers too.
 */
import type { Words } from '../model/machines'
import { buildingOf } from '../building/units'
import { dayText, now } from '../core/clock'
import { addReports, pdf } from '../core/pdf'
import { tenants } from '../people'
import { sites } from '../projects'
import { ENOUGH, FORMS, PRICE } from './bonuses'
import { enterpriseOf, MOST_CHANGES, type Enterprise } from './enterprise'
import { LEVELS } from './gridTasks'

const DAY = 86_400_000
/**
 * A fixed length, used both for the step between agreements and for how long each lasts, so that
 * one begins exactly where the last ends.
 */
const YEAR = 365 * DAY
const MONTH = 30 * DAY

/** A document of what an enterprise agreed to. */
interface Agreement {
  /**
   * The site's id, a dash and a number that counts up from the oldest agreement, 0.
   */
  id: string
  accounts: readonly string[]
  signed: number
  until: number
  /** 0 is in review, 1 in effect, 2 terminated, 3 over */
  status: number
}

/** The first year was cut short; since then each year has its own agreement, which is signed a month before. */
export function agreementsOf({ site, accounts, signed }: Enterprise): Agreement[] {
  // Without an account nothing has been signed, so there is not even the first, terminated
  // agreement.
  if (!accounts.length) return []
  // The oldest agreement covers the first account alone and ends at the moment when the yearly
  // ones begin.
  const list: Agreement[] = [
    { id: `${site.id}-0`, accounts: accounts.slice(0, 1), signed: signed - YEAR, until: signed, status: 2 },
  ]
  // An agreement appears 30 days before it starts. On day 340 after `signed`, the one from day 0
  // is in effect (1), the one from day 365 is in review (0) because 335 has passed, and the one
  // from day 730 does not exist yet.
  for (let from = signed; from - MONTH <= now(); from += YEAR) {
    const status = now() < from ? 0 : now() < from + YEAR ? 1 : 3
    // The newest goes to the front, but the number is the list's length before insertion. Ids thus
    // stay with their agreement as later ones are added.
    list.unshift({ id: `${site.id}-${list.length}`, accounts, signed: from - MONTH, until: from + YEAR, status })
  }
  return list
}

/** What everybody who takes part is told, with the figures that the code uses. */
const RULES: readonly Words[] = [
  ['A task that is not rejected in time is taken part in.', '未在时限内拒绝的任务视为同意参与。'],
  ...LEVELS.toReversed().map(({ name: [en, cn], open }, i): Words =>
    i < LEVELS.length - 1
      ? [`${en}: can be rejected for ${open} minutes.`, `${cn}：${open}分钟内可以拒绝。`]
      : [`${en}: cannot be rejected.`, `${cn}：不允许拒绝。`],
  ),
  [
    `The devices of an account can be changed ${MOST_CHANGES} times a year.`,
    `每个用电户号每年允许修改${MOST_CHANGES}次响应设备。`,
  ],
]
/**
 * One line is made for each entry of `FORMS`, so a new form of payment appears here by itself.
 */
const SUBSIDIES: readonly Words[] = [
  [`A saved kWh brings ${PRICE} yuan.`, `每节约1千瓦时补贴${PRICE}元。`],
  [
    `Who gives less than ${ENOUGH * 100} % of what was asked receives nothing.`,
    `响应量低于指标${ENOUGH * 100}%的，不予补贴。`,
  ],
  ['Temperature control brings no subsidy.', '温控响应无补贴收益。'],
  ...Object.values(FORMS).map(([en, cn]): Words => [`It can be paid as: ${en}`, `发放形式：${cn}`]),
]
/**
 * `cn` is an index into the pair of words: 0 for English, 1 for Chinese.
 */
const numbered = (list: readonly Words[], cn: number) => list.map((words, i) => `${i + 1}. ${words[cn]}`)

addReports('agreement', (id, language) => {
  // The part before the first dash names the site, so this relies on site ids without a dash. The
  // whole id is compared afterwards.
  const site = sites.get(id.split('-')[0]!)
  const agreement = site && agreementsOf(enterpriseOf(buildingOf(site))).find((one) => one.id === id)
  if (!agreement) return undefined
  const cn = Number(language === 'cn')
  const row = (title: Words, value: string) => `${title[cn]}: ${value}`
  return pdf(cn ? '需求响应协议' : 'Demand response agreement', [
    row(['Enterprise', '企业'], tenants.get(site.tenantId)?.name ?? ''),
    row(['Project', '项目'], site.name),
    row(['Consumer ID', '用电户号'], agreement.accounts.join(', ')),
    row(['Signed', '签署日期'], dayText(agreement.signed, site.zone)),
    row(['In effect until', '到期日期'], dayText(agreement.until, site.zone)),
    '',
    ...numbered([...RULES, ...SUBSIDIES], cn),
  ])
})

const PROVINCES =
  'Anhui 安徽省 340000,Beijing 北京市 110000,Chongqing 重庆市 500000,Fujian 福建省 350000,Gansu 甘肃省 620000,Guangdong 广东省 440000,Guangxi 广西壮族自治区 450000,Guizhou 贵州省 520000,Hainan 海南省 460000,Hebei 河北省 130000,Heilongjiang 黑龙江省 230000,Henan 河南省 410000,Hubei 湖北省 420000,Hunan 湖南省 430000,Jiangsu 江苏省 320000,Jiangxi 江西省 360000,Jilin 吉林省 220000,Liaoning 辽宁省 210000,Neimenggu 内蒙古自治区 150000,Ningxia 宁夏回族自治区 640000,Qinghai 青海省 630000,Shaanxi 陕西省 610000,Shandong 山东省 370000,Shanghai 上海市 310000,Shanxi 山西省 140000,Sichuan 四川省 510000,Tianjin 天津市 120000,Xinjiang 新疆维吾尔自治区 650000,Xizang 西藏自治区 540000,Yunnan 云南省 530000,Zhejiang 浙江省 330000'
    .split(',')
    .map((row) => {
      // A row is split at its spaces into exactly three parts, so neither name may contain one.
      const [en = '', cn = '', code = ''] = row.split(' ')
      // The ending 省 decides on the English name: 安徽省 becomes "Anhui Province", while 北京市 stays
      // "Beijing".
      return { code, firstLetter: en[0]!, words: [cn.endsWith('省') ? `${en} Province` : en, cn] satisfies Words }
    })
export const provinces = (language: 'en' | 'cn') =>
  PROVINCES.map(({ words, ...row }) => ({ ...row, name: words[Number(language === 'cn')]! }))

/**
 * The position in this list becomes the number in a document's id. Inserting an entry before
 * another would make existing ids point to a different text.
 */
const DOCUMENTS: readonly (readonly [title: Words, lines: readonly Words[]])[] = [
  [['Rules of demand response', '电力需求响应实施细则'], RULES],
  [['Subsidies for demand response', '电力需求响应补贴标准'], SUBSIDIES],
]
/** Where the power plant works; the others have published nothing yet. */
const OPEN = ['330000', '320000', '310000', '370000', '440000']

/** The documents of a province, or nothing if there is no such province. */
export function documentsOf(area: string, language: 'en' | 'cn') {
  // The code has to match exactly as text. An unknown one makes the whole result undefined,
  // whereas a province outside `OPEN` yields an empty list.
  const province = provinces(language).find(({ code }) => code === area)
  const cn = Number(language === 'cn')
  return (
    province &&
    (OPEN.includes(area) ? DOCUMENTS : []).map(([title, lines], i) => ({
      id: `${area}-${i + 1}`,
      title: `${province.name}${cn ? '' : ': '}${title[cn]}`,
      lines: numbered(lines, cn),
    }))
  )
}
addReports('policy', (id, language) => {
  // An id such as 330000-1 gives the area 330000. The documents of that area are then built in the
  // report's language and matched by the full id.
  const document = documentsOf(id.split('-')[0]!, language)?.find((one) => one.id === id)
  return document && pdf(document.title, document.lines)
})
