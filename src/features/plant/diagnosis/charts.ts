import { lineOption, type ChartOption, type Curves } from '@/components/chart'

type Line = Extract<NonNullable<ChartOption['series']>, readonly unknown[]>[number]

/** Two curves that are measured in different units: the second one has an axis of its own, from 0 to `max`. */
export function twoAxes(curves: Curves, max: number): ChartOption {
  const option = lineOption(curves)
  const [axis] = [option.yAxis].flat()
  return {
    ...option,
    yAxis: [axis!, { ...axis!, name: undefined, min: 0, max, splitLine: { show: false } }],
    series: ([option.series].flat() as Line[]).map((line, i) => ({ ...line, yAxisIndex: i }) as Line),
  }
}

/** A curve from 0 to 100, and below the finger also what was taken off from it, which has no curve. */
export function healthOption(
  labels: readonly string[],
  health: Curves['series'][number],
  off: Curves['series'],
): ChartOption {
  const option = lineOption({ labels, series: [health, ...off] })
  const [axis] = [option.yAxis].flat()
  return {
    ...option,
    yAxis: [axis!, { type: 'value', show: false }],
    series: ([option.series].flat() as Line[]).map((line, i) =>
      i
        ? ({ ...line, yAxisIndex: 1, lineStyle: { opacity: 0 }, itemStyle: { opacity: 0 }, silent: true } as Line)
        : line,
    ),
  }
}
