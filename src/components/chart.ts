import type { BarSeriesOption, LineSeriesOption, PieSeriesOption } from 'echarts/charts'
import type {
  DataZoomComponentOption,
  GridComponentOption,
  LegendComponentOption,
  TitleComponentOption,
  TooltipComponentOption,
  VisualMapComponentOption,
} from 'echarts/components'
import type { ComposeOption } from 'echarts/core'
import { colour, type Token } from '@/shell/theme'
import { scaled } from '@/utils/figures'

/** What `Chart` draws: plain data without functions, so that it can be handed to another page. */
export type ChartOption = Drawn & {
  told?: Told
}
type Drawn = ComposeOption<
  | BarSeriesOption
  | LineSeriesOption
  | PieSeriesOption
  | TitleComponentOption
  | LegendComponentOption
  | GridComponentOption
  | TooltipComponentOption
  | DataZoomComponentOption
  | VisualMapComponentOption
>

type Value = number | null | undefined

/** Figures with a name, one for each label. */
export interface Figures {
  readonly name?: string
  readonly data: readonly Value[]
  readonly unit?: string
  readonly colour?: string
  /** that of all labels together, shown until one of them is tapped */
  readonly whole?: number
  /** always so many after the point */
  readonly digits?: number
}
/** What `Chart` writes around the plot: the axes, and the figures of what somebody taps. */
interface Told {
  readonly titles: readonly string[]
  readonly axes: readonly string[]
  /** stands beside the title */
  readonly lead?: Figures
  /** each has a line of its own */
  readonly rows: readonly Figures[]
  /** there is at least one value */
  readonly filled: boolean
}

/** Curves of different units have a scale each. Without a colour a curve gets the next one of `COLOURS`. */
export interface Curve extends Figures {
  /** curves of the same name stand on top of each other */
  readonly stack?: string
  /** the upper end of its scale */
  readonly max?: number
  readonly hidden?: boolean
}

export interface Curves {
  /** under the plot; an empty one is not written */
  readonly labels: readonly string[]
  /** what the labels stand for, in full: "7 December" for "07" */
  readonly titles?: readonly string[]
  readonly series: readonly Curve[]
  /** figures that are written under the plot, but not drawn */
  readonly besides?: readonly Figures[]
  /** for curves without a unit of their own */
  readonly unit?: string
  readonly min?: number
  readonly max?: number
  /** lists the curves under the plot, where a tap also shows their figures */
  readonly legend?: boolean
}

const COLOURS: readonly Token[] = [
  'newTheme_blue5',
  'newTheme_green1',
  'newTheme_orange1',
  'newTheme_purple1',
  'newTheme_blueGreen1',
  'newTheme_red1',
]
const colourAt = (index: number) => colour(COLOURS[index % COLOURS.length]!)
/** from the full colour at the top to 60 % at the foot */
const fading = (from: string) => ({
  type: 'linear' as const,
  x: 0,
  y: 0,
  x2: 0,
  y2: 1,
  colorStops: [
    { offset: 0, color: from },
    { offset: 1, color: /^#[\da-f]{6}$/i.test(from) ? `${from}99` : from },
  ],
})

/**
 * How far apart the written labels are, so that a phone has room for them. If some are empty, the caller has chosen.
 */
function stepOf(labels: readonly string[]): number {
  if (labels.includes('')) return 1
  const most = labels.length <= 12 && labels.every(({ length }) => length < 4) ? 12 : 8
  return [1, 2, 3, 5, 10, 20, 50].find((step) => labels.length / step <= most) ?? 100
}

const hasValue = ({ data }: Figures) => data.some((value) => typeof value === 'number')

function plot({ labels, titles = labels, series, besides = [], unit = '', min, max, legend }: Curves) {
  const text = colour('newTheme_text3')
  const line = colour('newTheme_lineBox')
  const unitOf = (one: Figures) => one.unit ?? unit
  const shown = series.filter((one) => !one.hidden && hasValue(one))
  const units = [...new Set(shown.map(unitOf))]
  const curves = series.map((one, i) => ({ ...one, unit: unitOf(one), colour: one.colour ?? colourAt(i) }))
  const option: ChartOption = {
    told: {
      titles,
      // a scale without a unit is named after its curve
      axes: units.map((of) => of || (units.length > 1 && shown.find((one) => unitOf(one) === of)?.name) || ''),
      lead: legend || curves.length > 1 ? undefined : curves[0],
      rows: [...(legend ? curves : []), ...besides],
      filled: series.some(hasValue),
    },
    grid: { left: 4, right: 12, top: 8, bottom: 4, outerBoundsMode: 'same', outerBoundsContain: 'axisLabel' },
    xAxis: {
      type: 'category',
      data: [...labels],
      axisTick: { show: false },
      axisLine: { lineStyle: { color: line } },
      axisLabel: { color: text, fontSize: 10, hideOverlap: true, interval: stepOf(labels) - 1 },
    },
    // a phone has room for two scales: the others are not written
    yAxis: (units.length ? units : ['']).map((of, i) => {
      const highest = shown.find((one) => unitOf(one) === of && one.max !== undefined)?.max ?? max
      return {
        type: 'value',
        show: i < 2,
        min,
        max: highest,
        interval: min !== undefined && highest !== undefined && highest > min ? (highest - min) / 5 : undefined,
        axisLabel: { color: text, fontSize: 10 },
        splitLine: { show: !i, lineStyle: { type: 'dashed', color: line } },
      }
    }),
  }
  return { option, axisOf: (one: Figures) => Math.max(0, units.indexOf(unitOf(one))) }
}

/** The same chart where there is room for every label. */
export function withAllLabels(option: ChartOption): ChartOption {
  const axis = option.xAxis as { axisLabel?: object } | undefined
  return { ...option, xAxis: { ...axis, axisLabel: { ...axis?.axisLabel, interval: 0 } } as ChartOption['xAxis'] }
}

/** A value between two gaps has no line, so it needs a dot. */
const standsAlone = (value: Value, i: number, data: readonly Value[]) =>
  typeof value === 'number' && typeof data[i - 1] !== 'number' && typeof data[i + 1] !== 'number'

/** Curves over a row of labels. A missing value is a gap, not a zero, and a value between gaps is a dot. */
export function lineOption(curves: Curves): ChartOption {
  const { option, axisOf } = plot(curves)
  return {
    ...option,
    series: curves.series.map((one, i) => {
      const { name, colour: own, stack, hidden } = one
      const data = hidden ? [] : one.data
      const dots = data.some(standsAlone)
      return {
        type: 'line',
        name,
        stack,
        yAxisIndex: axisOf(one),
        data: data.map((value, at) =>
          dots && typeof value === 'number' && !standsAlone(value, at, data)
            ? { value, symbolSize: 0 }
            : (value ?? null),
        ),
        smooth: true,
        smoothMonotone: 'x', // a smooth line must not go beyond the values
        showSymbol: dots,
        showAllSymbol: true,
        lineStyle: { width: 2 },
        itemStyle: { color: own ?? colourAt(i) },
      }
    }),
  }
}

/** Bars over a row of labels, side by side or stacked. */
export function barOption(curves: Curves): ChartOption {
  const { option, axisOf } = plot(curves)
  return {
    ...option,
    series: curves.series.map((one, i) => ({
      type: 'bar',
      name: one.name,
      stack: one.stack,
      yAxisIndex: axisOf(one),
      data: one.data.map((value) => value ?? null),
      barMaxWidth: 14,
      itemStyle: { color: fading(one.colour ?? colourAt(i)), borderRadius: one.stack ? 0 : [3, 3, 0, 0] },
    })),
  }
}

const seriesOf = ({ series }: ChartOption) =>
  [series ?? []].flat() as { type?: string; data?: unknown[]; label?: object }[]
export const isLine = (option: ChartOption) => seriesOf(option).some(({ type }) => type === 'line')
/** The marks of the language for the shares of a pie, and for the amount of the one that was tapped. */
const pieFigures = ({ label }: { label?: object }) => ({
  label: { ...label, formatter: (one: { name: string; percent: number }) => `${one.name}\n${scaled(one.percent)}%` },
  tooltip: { valueFormatter: scaled },
})
/** The series to draw: once a bar was tapped, the others are pale. */
export function seriesAt(option: ChartOption, at?: number): ChartOption['series'] {
  const pale = (value: unknown, i: number) => (i === at ? value : { value, itemStyle: { opacity: 0.4 } })
  return seriesOf(option).map((one) => {
    if (one.type === 'pie') return { ...one, ...pieFigures(one) }
    return at !== undefined && one.type === 'bar' ? { ...one, data: one.data?.map(pale) } : one
  }) as ChartOption['series']
}

export interface Slice {
  readonly name: string
  readonly value: number
  readonly colour?: string
}

/** A pie, or with `inner` above 0 a ring with that part left open. */
export const pieOption = (slices: readonly Slice[], { inner = 0, labels = true } = {}): ChartOption => ({
  tooltip: {
    confine: true,
    backgroundColor: colour('newTheme_bg1'),
    borderColor: colour('echartTooltipborderColor'),
    textStyle: { color: colour('newTheme_text1'), fontSize: 12 },
    trigger: 'item',
    triggerOn: 'click',
  },
  series: [
    {
      type: 'pie',
      radius: [`${inner * 0.62}%`, '62%'],
      // without any value the library would draw equal slices
      stillShowZeroSum: false,
      label: { show: labels, color: colour('newTheme_text3'), fontSize: 12 },
      labelLine: { length: 8, length2: 8 },
      itemStyle: { borderColor: colour('newTheme_bg1'), borderWidth: 2 },
      data: slices.map(({ name, value, colour: own }, i) => ({
        name,
        value,
        itemStyle: { color: own ?? colourAt(i) },
      })),
    },
  ],
})

/** The code that draws: whoever waits for figures fetches it meanwhile. */
export const chartLibrary = () => import('./chartLibrary')
