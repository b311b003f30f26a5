/*
 * Picks one answer by matching the question against word patterns in a fixed order: faults,
 * yesterday's energy, this month's energy, power now, the state of the units, and at last a hint
 * at what can be asked. The first match wins, so a question about both faults and energy gets the
 * faults. Each branch adds paragraphs in the caller's language to one list, which is joined at the
 * end.
 */
import { drawNow } from '../building/energy'
import { current } from '../building/faults'
import { counts, matching } from '../building/filter'
import type { Call } from '../core/serve'
import { daysOf, energyOf, monthStart, powerNow, today } from '../energy/days'
import { buildingFor } from '../projects'

const ENERGY = /energy|power|electric|kw|能耗|用电|耗电|电量|多少电|度电|功率/i
/** questions in which such words are about something else */
const ELSE = /price|cost|tariff|subsid|power plant|supplier|phone|call|价|费|钱|补贴|虚拟电厂|电话|电梯/i

/** What the assistant says: it reads a few words out of the question and looks at the project. */
export function reply(question: string, file: string | undefined, projectId: unknown, call: Call): string {
  const cn = call.language === 'cn'
  const parts: string[] = []
  if (file)
    parts.push(
      cn ? `已收到文件“${file}”，但本地助手无法读取文件内容。` : `I got **${file}**, but I cannot read files here.`,
    )
  // Without a project the answer ends here, but the note about a file still goes out.
  if (!projectId) return [...parts, cn ? '请先选择项目。' : 'Choose a project first.'].join('\n\n')
  const building = buildingFor(call, projectId)
  // "What does electric power cost" matches both patterns, so it is not taken for a question about
  // use.
  const isEnergy = ENERGY.test(question) && !ELSE.test(question)
  if (/fault|alarm|broken|error|故障|报警|异常/i.test(question)) {
    const faults = current(building)
    const rows = faults
      .slice(0, 3)
      .map(([unit, { code, name, cn: chinese }]) => `- **${unit.name}**: ${code}, ${cn ? chinese : name}`)
    parts.push(
      cn
        ? `当前有 ${faults.length} 台设备故障${rows.length ? '，最近的是：' : '。'}`
        : `${faults.length} units have a fault${rows.length ? '. The newest:' : '.'}`,
      rows.join('\n'),
    )
  } else if (/yesterday|昨/i.test(question) && isEnergy) {
    // Taken as both start and end below, which asks for this one day.
    const day = today(building) - 1
    const text = `**${energyOf(daysOf(building, day, day))} kWh**`
    parts.push(cn ? `设备昨天用电 ${text}。` : `The units used ${text} yesterday.`)
  } else if (/month|月/i.test(question) && isEnergy) {
    const day = today(building)
    const text = `**${energyOf(daysOf(building, monthStart(day), day))} kWh**`
    parts.push(cn ? `设备本月已用电 ${text}。` : `The units have used ${text} this month.`)
  } else if (isEnergy) {
    const { cool, heat, other, over } = drawNow(building)
    const power = powerNow(building)
    // Shares the power out by the part that over has in the three loads: 6 kW with cool 3, heat 0,
    // other 1 and over 1 gives 1.5 kW. The 1 avoids a division by zero when all three are 0.
    const vain = (power * over) / (cool + heat + other || 1)
    const text = (kw: number) => `**${kw.toFixed(1)} kW**`
    parts.push(
      cn
        ? `设备当前功率为 ${text(power)}，其中因温度设定过低或过高多用 ${text(vain)}。`
        : `The units take ${text(power)} now, ${text(vain)} of it because they are set colder or warmer than needed.`,
    )
  } else if (
    /\bunits?\b|device|machine|running|offline|status|how many|设备|机组|多少台|几台|运行|离线|状态/i.test(question)
  ) {
    const { total, deviceStatus } = counts(matching(building, { deviceType: Object.keys(building.site.holds) }))
    const rows = deviceStatus.map((state) => `- ${cn ? state.cn : state.en}: **${state.value}**`)
    parts.push(
      cn ? `项目中共有 **${total}** 台设备：` : `There are **${total}** units in this project:`,
      rows.join('\n'),
      cn ? '您还可以问我故障或能耗。' : 'You can also ask me about faults or energy.',
    )
  } else if (!file) {
    parts.push(
      cn
        ? '这个问题我还无法回答。您可以问我设备状态、故障、当前功率或昨天的用电量；使用方法请查看“我的”中的帮助。'
        : 'I cannot answer this. Ask me about the state of the units, faults, the power they take now or what they used yesterday. How the app works is told under "Help" in "Me".',
    )
  }
  // Drops empty parts, such as the list of rows when there are no faults.
  return parts.filter(Boolean).join('\n\n')
}
