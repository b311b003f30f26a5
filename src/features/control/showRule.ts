/**
 * Conditions that the cloud sends with a command. They come as a condition, as an expression or as the text of a function:
 *   `not (unit.indoorType == "13") and contains(unit.modes, "2")`
 *   `device.indoorType !== '13' && device.modes.includes('2')`
 *   `function (x) { return x.indexOf('HRV') > -1 }`
 * They are read, never run: what stands here is all that they can do. Their one argument, whatever they call it, is the
 * unit, or the list of the chosen units' types.
 */
type Names = Map<string, unknown>
type Value = (names: Names) => unknown
/** a statement: gives what it returns, if it does */
type Step = (names: Names) => { value: unknown } | undefined

const TOKENS =
  /\/\*[^]*?\*\/|\/\/.*|"(?:[^"\\]|\\.)*"|'(?:[^'\\]|\\.)*'|-?\d+(?:\.\d+)?|[A-Za-z_$][\w$]*|[=!]==?|=>|[<>]=|&&|\|\||\?\.|\S/g
const CONSTANTS = new Map<string, unknown>(Object.entries({ true: true, false: false, null: null, undefined }))

/** The cloud writes the same number now as a text, now as a number. */
const same = (a: unknown, b: unknown) => (a ?? b ?? null) === null || String(a) === String(b)
const signs: Readonly<Record<string, (a: unknown, b: unknown) => boolean>> = {
  '==': same,
  '===': same,
  '!=': (a, b) => !same(a, b),
  '!==': (a, b) => !same(a, b),
  '<': (a, b) => Number(a) < Number(b),
  '<=': (a, b) => Number(a) <= Number(b),
  '>': (a, b) => Number(a) > Number(b),
  '>=': (a, b) => Number(a) >= Number(b),
}

const has = (list: unknown, wanted: unknown) =>
  Array.isArray(list) ? list.some((one) => same(one, wanted)) : String(list ?? '').includes(String(wanted))
/** what can be asked of a list, or of a text */
const questions: Readonly<Record<string, (list: unknown, by: unknown) => unknown>> = {
  includes: has,
  indexOf: (list, wanted) =>
    Array.isArray(list) ? list.findIndex((one) => same(one, wanted)) : String(list ?? '').indexOf(String(wanted)),
  some: (list, by) => Array.isArray(list) && list.some((one) => (by as (one: unknown) => unknown)(one)),
  every: (list, by) => Array.isArray(list) && list.every((one) => (by as (one: unknown) => unknown)(one)),
}
function fieldOf(record: unknown, name: unknown): unknown {
  if (record === null || record === undefined || !Object.hasOwn(Object(record) as object, String(name)))
    return undefined
  return (record as Record<string, unknown>)[String(name)]
}

/** Reads a rule. Fails if it says anything else than what is known here. */
function read(rule: string): (argument: unknown) => boolean {
  const parts = (rule.match(TOKENS) ?? []).filter((part) => !/^\/[/*]/.test(part))
  let at = 0
  /** names that the rule gives by itself, and others: there can be only one, which is the argument */
  const own = new Set<string>()
  const free = new Set<string>()

  const next = (...wanted: string[]) => (wanted.includes(parts[at]!) ? parts[at++] : undefined)
  function must(part: string) {
    if (!next(part)) throw new SyntaxError(`${part} expected, not ${parts[at]}`)
  }
  function name(): string {
    const word = parts[at++] ?? ''
    if (!/^[A-Za-z_$]/.test(word)) throw new SyntaxError(`a name expected, not ${word}`)
    return word
  }

  function choice(): Value {
    const first = either()
    if (!next('?')) return first
    const yes = choice()
    must(':')
    const no = choice()
    return (names) => (first(names) ? yes(names) : no(names))
  }
  function either(): Value {
    let value = both()
    while (next('or', '||')) {
      const [left, right] = [value, both()]
      value = (names) => left(names) || right(names)
    }
    return value
  }
  function both(): Value {
    let value = not()
    while (next('and', '&&')) {
      const [left, right] = [value, not()]
      value = (names) => left(names) && right(names)
    }
    return value
  }
  function not(): Value {
    if (!next('not')) return comparison()
    const value = not()
    return (names) => !value(names)
  }
  function comparison(): Value {
    const left = single()
    const sign = next(...Object.keys(signs))
    if (!sign) return left
    const right = single()
    return (names) => signs[sign]!(left(names), right(names))
  }
  function single(): Value {
    if (next('!')) {
      const value = single()
      return (names) => !value(names)
    }
    let value = beginning()
    for (;;) {
      const of = value
      if (next('.', '?.')) {
        const field = name()
        const question = questions[field]
        if (question && next('(')) {
          const by = choice()
          must(')')
          value = (names) => question(of(names), by(names))
        } else value = (names) => fieldOf(of(names), field)
      } else if (next('[')) {
        const field = choice()
        must(']')
        value = (names) => fieldOf(of(names), field(names))
      } else return value
    }
  }
  function beginning(): Value {
    const from = at
    const part = parts[at++] ?? ''
    if (/^["']/.test(part)) {
      const text = part.slice(1, -1).replace(/\\(.)/g, '$1')
      return () => text
    }
    if (/^-?\d/.test(part)) return () => Number(part)
    if (CONSTANTS.has(part)) return () => CONSTANTS.get(part)
    if (part === '[') {
      const list: Value[] = []
      while (!next(']')) {
        list.push(choice())
        if (parts[at] !== ']') must(',')
      }
      return (names) => list.map((one) => one(names))
    }
    if (part === 'contains' && next('(')) {
      const list = choice()
      must(',')
      const wanted = choice()
      must(')')
      return (names) => has(list(names), wanted(names))
    }
    if (part === 'function') {
      if (parts[at] !== '(') name()
      must('(')
      const argument = name()
      must(')')
      return lambda(argument)
    }
    if (part === '(' && parts[at + 1] === ')' && parts[at + 2] === '=>') {
      const argument = name()
      at += 2
      return lambda(argument)
    }
    if (part === '(') {
      const inner = choice()
      must(')')
      return inner
    }
    at = from
    const word = name()
    if (next('=>')) return lambda(word)
    if (!own.has(word)) free.add(word)
    return (names) => names.get(names.has(word) ? word : '')
  }
  function lambda(argument: string): Value {
    own.add(argument)
    if (next('{')) {
      const body = block()
      return (names) => (given: unknown) => body(new Map(names).set(argument, given))?.value
    }
    const value = choice()
    return (names) => (given: unknown) => value(new Map(names).set(argument, given))
  }
  function block(): Step {
    const steps: Step[] = []
    while (!next('}')) steps.push(step())
    return (names) => {
      for (const one of steps) {
        const end = one(names)
        if (end) return end
      }
      return undefined
    }
  }
  function step(): Step {
    if (next('{')) return block()
    if (next('if')) {
      must('(')
      const holds = choice()
      must(')')
      const yes = step()
      const no = next('else') ? step() : undefined
      return (names) => (holds(names) ? yes(names) : no?.(names))
    }
    if (next('return')) {
      const value = choice()
      next(';')
      return (names) => ({ value: value(names) })
    }
    if (!next('var', 'let', 'const')) throw new SyntaxError(`what is ${parts[at]}?`)
    const word = name()
    must('=')
    const value = choice()
    next(';')
    own.add(word)
    return (names) => void names.set(word, value(names))
  }

  const value = choice()
  next(';')
  if (at < parts.length) throw new SyntaxError(`what is ${parts[at]}?`)
  return (argument) => {
    const result = value(new Map([['', argument]]))
    const isFunction = typeof result === 'function'
    if (free.size > (isFunction ? 0 : 1)) throw new SyntaxError(`what are ${[...free].join(' and ')}?`)
    return Boolean(isFunction ? (result as (argument: unknown) => unknown)(argument) : result)
  }
}

/** Whether a condition holds. One that cannot be read does not, and leaves a line in the log. */
export function holds(rule: string, argument: unknown): boolean {
  try {
    return read(rule)(argument)
  } catch (error) {
    console.warn(`A condition of the cloud cannot be read: ${rule}`, error)
    return false
  }
}
