/** A change in per cent, as `MonthOnMonth` takes it. */
export const changeFigure = (rate: number) => ({ value: Math.abs(Math.round(rate * 10) / 10), isUp: rate > 0 })

/** A price as it is typed: the digits after the second one behind the point are cut. Nothing when it is no price. */
export function readPrice(typed: string): string | undefined {
  const text = typed.trim().replace(',', '.')
  if (!/^(\d+\.?\d*|\.\d+)$/.test(text) || Number(text) > 100) return undefined
  const [whole, rest = ''] = text.split('.')
  return (whole || '0') + (rest && `.${rest.slice(0, 2)}`)
}
