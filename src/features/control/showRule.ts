/**
 * Conditions that the cloud sends with a command, such as
 *   `not (unit.indoorType == "13") and contains(unit.modes, "2")`
 * They are read, never run: fields, texts, numbers, ==, !=, <, <=, >, >=, contains(list, value), and, or, not.
 * `unit` is the unit, or the list of the chosen units' types. A condition that cannot be read does not hold.
 */
export function holds(rule: string, unit: unknown): boolean {
  try {
    const parts = rule.match(/"[^"]*"|'[^']*'|-?\d+(?:\.\d+)?|[A-Za-z_]\w*|==|!=|<=|>=|[<>().,[\]]|\S/g) ?? []
    let at = 0
    const next = (part: string) => parts[at] === part && !!++at
    const must = (part: string) => {
      if (!next(part)) throw new SyntaxError(`${part} expected in ${rule}`)
    }
    const either = (): unknown => {
      let value = both()
      while (next('or')) value = [both(), value].some(Boolean)
      return value
    }
    const both = (): unknown => {
      let value = not()
      while (next('and')) value = [not(), value].every(Boolean)
      return value
    }
    const not = (): unknown => (next('not') ? !not() : comparison())
    const comparison = (): unknown => {
      const left = value()
      const sign = parts[at]
      if (!sign || !['==', '!=', '<', '<=', '>', '>='].includes(sign)) return left
      at++
      const right = value()
      if (sign === '==') return String(left) === String(right)
      if (sign === '!=') return String(left) !== String(right)
      const difference = Number(left) - Number(right)
      return sign[0] === '<'
        ? difference < 0 || (sign[1] && difference === 0)
        : difference > 0 || (sign[1] && difference === 0)
    }
    const value = (): unknown => {
      const part = parts[at++]
      if (part === undefined) throw new SyntaxError(`unfinished: ${rule}`)
      if (part === '(') {
        const inner = either()
        must(')')
        return inner
      }
      if (/^["']/.test(part)) return part.slice(1, -1)
      if (/^-?\d/.test(part)) return Number(part)
      if (part === 'contains' && next('(')) {
        const list = either()
        must(',')
        const wanted = String(either())
        must(')')
        return Array.isArray(list) ? list.some((one) => String(one) === wanted) : String(list ?? '').includes(wanted)
      }
      if (part !== 'unit') throw new SyntaxError(`what is ${part} in ${rule}?`)
      let found = unit
      while (next('.')) {
        const field = parts[at++] ?? ''
        found =
          found !== null && typeof found === 'object' && Object.hasOwn(found, field)
            ? (found as Record<string, unknown>)[field]
            : undefined
      }
      return found
    }
    const result = either()
    if (at < parts.length) throw new SyntaxError(`unexpected ${parts[at]} in ${rule}`)
    return Boolean(result)
  } catch {
    return false
  }
}
