/*
 * Builds a tree of provinces, cities and districts from a text table while the module loads, and
 * answers the endpoints that ask for areas. Calls in cn see that tree, others get the countries
 * with their cities in the same shape, so one recursive search serves both. Codes in the Chinese
 * tree begin with the code of their parent, which placeOf needs to turn a bare code into names.
 * The tree is a single array handed out as it is, so changing it after loading would alter later
 * answers.
 */
import type { Site } from './model/machines'
import { serve, serveOpen, type Call } from './core/serve'

interface Area {
  code: string
  name: string
  children?: Area[]
}

export const COUNTRIES = [
  { code: 'DE', name: 'Germany', zone: 1, cities: ['Berlin', 'Hamburg', 'Munich', 'Nordhafen'] },
  { code: 'ES', name: 'Spain', zone: 1, cities: ['Barcelona', 'Madrid', 'Valencia'] },
  { code: 'FR', name: 'France', zone: 1, cities: ['Lyon', 'Marseille', 'Paris'] },
  { code: 'GB', name: 'United Kingdom', zone: 0, cities: ['Leeds', 'London'] },
  { code: 'US', name: 'United States', zone: -5, cities: ['Boston', 'New York', 'Philadelphia'] },
  { code: 'CN', name: 'China', zone: 8, cities: ['Beijing', 'Hangzhou', 'Shanghai'] },
] as const
/**
 * Ids count the position in the list, so DE-2 is Hamburg, and a city inserted before others would
 * shift the ids behind it. An unknown code gives an empty list.
 */
export const citiesOf = (code: unknown) =>
  COUNTRIES.find((one) => one.code === code)?.cities.map((name, i) => ({ id: `${String(code)}-${i + 1}`, name })) ?? []

/** Every province with its largest cities and some of their districts. */
const CITIES = `
11 北京市 01 北京市 东城区 西城区 朝阳区 海淀区
12 天津市 01 天津市 和平区 河西区 南开区 滨海新区
13 河北省 01 石家庄市 长安区 桥西区 裕华区
13 河北省 02 唐山市 路南区 路北区 丰润区
14 山西省 01 太原市 小店区 迎泽区 杏花岭区
15 内蒙古自治区 01 呼和浩特市 新城区 回民区 赛罕区
21 辽宁省 01 沈阳市 和平区 沈河区 浑南区
21 辽宁省 02 大连市 中山区 西岗区 沙河口区
22 吉林省 01 长春市 南关区 朝阳区 宽城区
23 黑龙江省 01 哈尔滨市 道里区 南岗区 道外区
31 上海市 01 上海市 黄浦区 徐汇区 静安区 浦东新区
32 江苏省 01 南京市 玄武区 鼓楼区 江宁区
32 江苏省 02 无锡市 梁溪区 滨湖区 新吴区
32 江苏省 05 苏州市 姑苏区 虎丘区 吴中区
33 浙江省 01 杭州市 上城区 西湖区 滨江区 余杭区
33 浙江省 02 宁波市 海曙区 江北区 鄞州区
34 安徽省 01 合肥市 瑶海区 庐阳区 蜀山区
35 福建省 01 福州市 鼓楼区 台江区 仓山区
35 福建省 02 厦门市 思明区 湖里区 集美区
36 江西省 01 南昌市 东湖区 西湖区 红谷滩区
37 山东省 01 济南市 历下区 市中区 历城区
37 山东省 02 青岛市 市南区 市北区 崂山区
41 河南省 01 郑州市 中原区 二七区 金水区
42 湖北省 01 武汉市 江岸区 武昌区 洪山区
43 湖南省 01 长沙市 芙蓉区 天心区 岳麓区
44 广东省 01 广州市 越秀区 天河区 番禺区
44 广东省 03 深圳市 福田区 南山区 宝安区
45 广西壮族自治区 01 南宁市 兴宁区 青秀区 江南区
46 海南省 01 海口市 秀英区 龙华区 美兰区
50 重庆市 01 重庆市 渝中区 江北区 渝北区
51 四川省 01 成都市 锦江区 青羊区 武侯区
52 贵州省 01 贵阳市 南明区 云岩区 观山湖区
53 云南省 01 昆明市 五华区 盘龙区 官渡区
54 西藏自治区 01 拉萨市 城关区 堆龙德庆区
61 陕西省 01 西安市 碑林区 莲湖区 雁塔区
62 甘肃省 01 兰州市 城关区 七里河区 安宁区
63 青海省 01 西宁市 城东区 城中区 城西区
64 宁夏回族自治区 01 银川市 兴庆区 金凤区 西夏区
65 新疆维吾尔自治区 01 乌鲁木齐市 天山区 沙依巴克区 新市区`

const AREAS: Area[] = []
for (const row of CITIES.trim().split('\n')) {
  const [province = '', name = '', city = '', title = '', ...districts] = row.split(' ')
  const code = province + city
  // City 3205 gets the districts 320501, 320502 and 320503. The 0 is fixed, so codes keep six
  // digits only up to nine districts in a row.
  const children = districts.map((one, i) => ({ code: `${code}0${i + 1}`, name: one }))
  // A later row of a known province, such as the second one of 32, only adds its city.
  const around = AREAS.find((area) => area.code === province)
  if (around) around.children!.push({ code, name: title, children })
  else AREAS.push({ code: province, name, children: [{ code, name: title, children }] })
}

// whoever is in a smaller place finds theirs, too
for (const { code, children = [] } of AREAS)
  children.push({ code: `${code}99`, name: '其他地区', children: [{ code: `${code}9901`, name: '其他区县' }] })

/** Areas for an order or a project; the code of each begins with that of the area around it. */
const areasIn = ({ language }: Call): Area[] =>
  language === 'cn'
    ? AREAS
    : COUNTRIES.map(({ code, name }) => ({
        code,
        name,
        children: citiesOf(code).map((city) => ({ code: city.id, name: city.name })),
      }))

/** An area with those around it, the outermost first. */
export function pathTo(call: Call, code: unknown): Omit<Area, 'children'>[] {
  const path = (areas: readonly Area[]): Area[] =>
    areas.flatMap((area) => {
      const below = path(area.children ?? [])
      // Kept if it matches itself or something below it did: 3205 gives 32 and 3205, an unknown
      // code gives an empty path.
      return area.code === code || below.length ? [area, ...below] : []
    })
  return path(areasIn(call)).map(({ code: id, name }) => ({ code: id, name }))
}

const inside = (areas: readonly Area[], code: string): readonly Area[] =>
  areas.flatMap((area) => (area.code === code ? (area.children ?? []) : inside(area.children ?? [], code)))

/** The area fields of a project, by the code of its district, city or province. */
export function placeOf(code: string): Pick<Site, 'areaId' | 'areaName' | 'completeAreaName'> {
  const pathTo = (areas: readonly Area[]): Area[] => {
    // A prefix is enough here, so a district missing from the table still ends at its city: 320577
    // gives 32 and 3205.
    const area = areas.find((one) => code.startsWith(one.code))
    return area ? [area, ...pathTo(area.children ?? [])] : []
  }
  const path = pathTo(AREAS)
  const names = path.map(({ name }) => name)
  // 320502 gives the city as areaName, and province and city as completeAreaName; a province alone
  // has just its own name for both.
  return path.length
    ? { areaId: path.at(-1)!.code, areaName: names[1] ?? names[0], completeAreaName: names.slice(0, 2).join(', ') }
    : {}
}

serveOpen({ getCountryTree: () => AREAS })
serve({
  getCountryList: () => COUNTRIES.map(({ code, name }) => ({ code, nameEn: name })),
  getCityList: ({ country }) => citiesOf(country),
  areaTree: (_ask, call) => areasIn(call),
  // Answers one level at a time; a code without children and an unknown one both give an empty
  // list.
  getLiftArea: ({ addressCode }, call) =>
    (addressCode ? inside(areasIn(call), addressCode) : areasIn(call)).map(({ code, name, children }) => ({
      code,
      name,
      hasChildren: !!children?.length,
    })),
})
