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

/** What `Chart` draws: plain data without functions, so that it can be handed to another page. */
export type ChartOption = Drawn & {
  bubbles?: readonly Bubble[]
}
/** What is said over a label that somebody taps, where the label itself is too short: "7 December" for "07". */
export interface Bubble {
  readonly title: string
  /** what the figure is made of, if the chart does not draw it */
  readonly parts?: readonly (readonly [name: string, value: number])[]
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

export interface Curve {
  readonly name?: string
  readonly data: readonly Value[]
  /** a colour; without one the curves take those of the theme in turn */
  readonly colour?: string
  /** curves of the same name stand on top of each other */
  readonly stack?: string
}

export interface Curves {
  readonly labels: readonly string[]
  readonly bubbles?: readonly Bubble[]
  readonly series: readonly Curve[]
  /** written over the value axis */
  readonly unit?: string
  readonly min?: number
  readonly max?: number
  readonly legend?: boolean
}

const TURN: readonly Token[] = [
  'newTheme_blue5',
  'newTheme_green1',
  'newTheme_orange1',
  'newTheme_purple1',
  'newTheme_blueGreen1',
  'newTheme_red1',
]
const colourAt = (index: number) => colour(TURN[index % TURN.length]!)
/** from full at the top to 60 % at the foot */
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

const bubble = () => ({
  confine: true,
  backgroundColor: colour('newTheme_bg1'),
  borderColor: colour('echartTooltipborderColor'),
  borderWidth: 1,
  padding: [6, 10],
  textStyle: { color: colour('newTheme_text1'), fontSize: 12 },
})

/** Labels in even steps, as many as a phone has room for. */
function stepOf(labels: readonly string[]): number {
  const most = labels.length <= 12 && labels.every(({ length }) => length < 4) ? 12 : 8
  return [1, 2, 3, 5, 10, 20, 50].find((step) => labels.length / step <= most) ?? 100
}

function plot({ labels, bubbles, series, unit, min, max, legend }: Curves): ChartOption {
  const text = colour('newTheme_text3')
  const line = colour('newTheme_lineBox')
  return {
    bubbles,
    grid: {
      left: 4,
      right: 12,
      top: unit ? 32 : 12,
      bottom: legend ? 32 : 4,
      outerBoundsMode: 'same',
      outerBoundsContain: 'axisLabel',
    },
    tooltip: {
      ...bubble(),
      trigger: 'axis',
      triggerOn: 'click',
      axisPointer: { type: 'line', lineStyle: { type: 'dashed', color: text } },
    },
    legend: {
      show: !!legend && series.length > 0,
      type: 'scroll',
      bottom: 0,
      itemWidth: 12,
      itemHeight: 8,
      textStyle: { color: text, fontSize: 12 },
    },
    xAxis: {
      type: 'category',
      data: [...labels],
      axisTick: { show: false },
      axisLine: { lineStyle: { color: line } },
      axisLabel: { color: text, fontSize: 10, hideOverlap: true, interval: stepOf(labels) - 1 },
    },
    yAxis: {
      type: 'value',
      name: unit,
      nameGap: 12,
      nameTextStyle: { color: text, fontSize: 10, align: 'right' },
      min,
      max,
      interval: min !== undefined && max !== undefined && max > min ? (max - min) / 5 : undefined,
      axisLabel: { color: text, fontSize: 10 },
      splitLine: { lineStyle: { type: 'dashed', color: line } },
    },
  }
}

/** Between two gaps there is no line to draw. */
const standsAlone = (value: Value, i: number, data: readonly Value[]) =>
  typeof value === 'number' && typeof data[i - 1] !== 'number' && typeof data[i + 1] !== 'number'

/** Curves over a row of labels. A missing value is a gap, not a zero, and a value between gaps is a dot. */
export const lineOption = (curves: Curves): ChartOption => ({
  ...plot(curves),
  series: curves.series.map(({ name, data, colour: own, stack }, i) => {
    const dots = data.some(standsAlone)
    return {
      type: 'line',
      name,
      stack,
      data: data.map((value, at) =>
        dots && typeof value === 'number' && !standsAlone(value, at, data) ? { value, symbolSize: 0 } : (value ?? null),
      ),
      smooth: true,
      smoothMonotone: 'x', // never below or above what was measured
      showSymbol: dots,
      showAllSymbol: true,
      lineStyle: { width: 2 },
      itemStyle: { color: own ?? colourAt(i) },
    }
  }),
})

/** Bars over a row of labels, side by side or stacked. */
export const barOption = (curves: Curves): ChartOption => {
  const { tooltip, ...rest } = plot(curves)
  const band = { type: 'shadow' as const, shadowStyle: { color: colour('newTheme_lineBox') } }
  return {
    ...rest,
    tooltip: { ...(tooltip as object), axisPointer: band },
    series: curves.series.map(({ name, data, colour: own, stack }, i) => ({
      type: 'bar',
      name,
      stack,
      data: data.map((value) => value ?? null),
      barMaxWidth: 14,
      itemStyle: { color: fading(own ?? colourAt(i)), borderRadius: stack ? 0 : [3, 3, 0, 0] },
    })),
  }
}

export interface Slice {
  readonly name: string
  readonly value: number
  readonly colour?: string
}

/** A pie, or with `inner` above 0 a ring with that part left open. */
export const pieOption = (slices: readonly Slice[], { inner = 0, labels = true } = {}): ChartOption => ({
  tooltip: { ...bubble(), trigger: 'item', triggerOn: 'click' },
  series: [
    {
      type: 'pie',
      radius: [`${inner * 0.62}%`, '62%'],
      // without any value the library would draw equal slices
      stillShowZeroSum: false,
      label: { show: labels, formatter: '{b}\n{d}%', color: colour('newTheme_text3'), fontSize: 12 },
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
