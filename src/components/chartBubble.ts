/*
 * Makes the tooltip settings for a chart from its option: a formatter that turns the tapped points
 * into HTML, and a position for the box. Title and parts come from `bubbles` at the tapped index,
 * units from the axis that each curve belongs to.
 */
import type { ChartOption } from './chart'

/** What the library tells of one curve where somebody tapped. */
interface Point {
  dataIndex: number
  axisValueLabel?: string
  name: string
  seriesName?: string
  seriesIndex?: number
  value?: unknown
  marker?: unknown
}

const safe = (text: string) => text.replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`)
/**
 * 1234.567 becomes "1,234.57".
 */
const amount = (value: unknown) => Number(value).toLocaleString('en', { maximumFractionDigits: 2 })

/**
 * The bubble over a chart: what was tapped, and its figures with their unit. It stands above the plot, where it hides
 * neither the bars nor the finger.
 */
export function bubbleOver({ bubbles, yAxis, series }: ChartOption) {
  const axes = [yAxis ?? []].flat()
  const curves = [series ?? []].flat() as { yAxisIndex?: number }[]
  // A curve without an axis index belongs to axis 0; an axis without a name gives no unit.
  const unitOf = ({ seriesIndex = 0 }: Point) => axes[curves[seriesIndex]?.yAxisIndex ?? 0]?.name ?? ''
  return {
    confine: false,
    extraCssText: 'box-sizing: border-box; max-width: 100%; white-space: normal',
    formatter(points: unknown) {
      // Gaps have to go first: `Number(null)` is 0 and would pass for a measured figure.
      const told = (points as Point[]).filter(({ value }) => value !== null && value !== undefined && value !== '-')
      // Taken from all points, so that a place with nothing but gaps still gets its title, with
      // "--" after it.
      const [first] = points as Point[]
      if (!first) return ''
      const { title, parts = [] } = bubbles?.[first.dataIndex] ?? { title: first.axisValueLabel ?? first.name }
      const figure = (point: Point) => `<b>${amount(point.value)}</b> ${safe(unitOf(point))}`
      const row = (name: string, text: string) => `<span>${name}</span><span>${text}</span>`
      // Names such as "series0" count as no name. Then the figures stand beside the title instead
      // of in rows.
      const named = told.some(({ seriesName }) => seriesName && !/^series\d*\W?\d*$/.test(seriesName))
      const rows = [
        ...(named
          ? told.map((point) => row(String(point.marker ?? '') + safe(point.seriesName ?? ''), figure(point)))
          : []),
        ...parts.map(([name, value]) => row(safe(name), amount(value))),
      ]
      const head = named ? safe(title) : `${safe(title)}&ensp;${told.map(figure).join('') || '--'}`
      return rows.length ? `${head}<div class="bubble-rows">${rows.join('')}</div>` : head
    },
    position(
      [x]: [number, number],
      _points: unknown,
      _element: unknown,
      _box: unknown,
      { contentSize: [width, height], viewSize }: { contentSize: [number, number]; viewSize: [number, number] },
    ) {
      // Centred on the finger but kept inside the view: with x 280, a width of 100 and a view of
      // 300, left is 200, not 230.
      return [Math.max(0, Math.min(x - width / 2, viewSize[0] - width)), -height]
    },
  }
}
