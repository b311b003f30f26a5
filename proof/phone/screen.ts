/**
 * A document of plain objects: just what the app needs to draw itself and to be tapped, many times faster than a browser
 * made of JavaScript. Tests that take it import this file before all others.
 */

type Listener = ((event: Tap) => void) | { handleEvent(event: Tap): void }
type Heard = { type: string; listener: Listener; capture: boolean }

/**
 * Both ways of stopping set one flag. `dispatchEvent` looks at it before it goes to each next
 * piece, so the listeners of one piece are heard together.
 */
export class Tap {
  target!: Piece
  currentTarget!: Piece | typeof globalThis
  stopped = false
  prevented = false
  constructor(
    readonly type: string,
    more: object = {},
  ) {
    // This runs after the fields have their first values, so whatever `more` brings wins over
    // them.
    Object.assign(this, more)
  }
  stopPropagation() {
    this.stopped = true
  }
  stopImmediatePropagation() {
    this.stopped = true
  }
  preventDefault() {
    this.prevented = true
  }
}

class Listeners {
  heard: Heard[] = []
  addEventListener(type: string, listener: Listener, options?: boolean | { capture?: boolean }) {
    this.heard.push({ type, listener, capture: typeof options === 'object' ? !!options.capture : !!options })
  }
  /**
   * The list is replaced, not shortened. A listener that takes itself away while `hear` walks
   * through the old list therefore makes it skip nobody.
   */
  removeEventListener(type: string, listener: Listener) {
    this.heard = this.heard.filter((one) => one.type !== type || one.listener !== listener)
  }
  hear(event: Tap, capture?: boolean) {
    for (const one of this.heard)
      if (one.type === event.type && (capture === undefined || one.capture === capture))
        if (typeof one.listener === 'function') one.listener.call(this as never, event)
        else one.listener.handleEvent(event)
  }
}

class Bit extends Listeners {
  static readonly DOCUMENT_POSITION_FOLLOWING = 4
  parentNode: Piece | null = null
  nextSibling: Bit | null = null
  previousSibling: Bit | null = null
  /** by this Vue knows a node of a document, which it must not make reactive */
  readonly [Symbol.toStringTag] = 'Node'
  /**
   * `document` is made further down, so it can only be looked up when somebody asks, not while the
   * class is defined.
   */
  get ownerDocument() {
    return document
  }
  constructor(
    readonly nodeType: number,
    public data = '',
  ) {
    super()
  }
  get nodeValue() {
    return this.data
  }
  set nodeValue(text: string) {
    this.data = text
  }
  /**
   * Only text (3) has words. A comment (8) gives an empty string, so it adds nothing to the text
   * of the piece around it.
   */
  get textContent(): string {
    return this.nodeType === 3 ? String(this.data) : ''
  }
  set textContent(text: string) {
    this.data = text
  }
  get parentElement() {
    return this.parentNode
  }
  /**
   * Goes up from parent to parent. `html` has none and is the one place where the answer is yes; a
   * part that was taken out ends at null and gives false.
   */
  get isConnected(): boolean {
    return (this as Bit) === html || !!this.parentNode?.isConnected
  }
  remove() {
    this.parentNode?.removeChild(this)
  }
}

const words = (text: string) => text.split(/\s+/).filter(Boolean)

type Fits = (piece: Piece) => boolean
const selectors = new Map<string, Fits>()

/** `.front button.tick[role="checkbox"]`, several with commas; of all relations only "somewhere inside" is known. */
function selector(text: string): Fits {
  // The tests made here hold no piece, only the selector's text, so one of them serves every later
  // question with the same text.
  const known = selectors.get(text)
  if (known) return known
  // A comma or space counts only outside parentheses: `.a, .b:not(.c, .d)` gives the two ways `.a`
  // and `.b:not(.c, .d)`. `reduce` hands `inside` the index as its `depth`, from 0.
  const made = text
    .split(/,\s*(?![^(]*\))/)
    .map((way) => way.split(/\s+(?![^(]*\))/).reduce<Fits>(inside, () => true))
    .reduce((one, other) => (piece) => one(piece) || other(piece))
  selectors.set(text, made)
  return made
}
function inside(above: Fits, part: string, depth: number): Fits {
  const fits = simple(part)
  // The first part has nothing above it. Without this line it would ask for a parent, and a piece
  // without one could never fit.
  if (!depth) return fits
  // Tries each piece further out until one fits, so `.front .tick` also finds a tick several
  // levels down.
  const within = (piece: Piece | null): boolean => !!piece && (above(piece) || within(piece.parentNode))
  return (piece) => fits(piece) && within(piece.parentNode)
}
function simple(text: string): Fits {
  // `button.tick[role="checkbox"]` falls into `button`, `.tick` and `[role="checkbox"]`, which
  // must all fit. `:not(` and `:is(` come first in the pattern, or the last alternative would take
  // them without their parentheses.
  const parts = [...text.matchAll(/:(?:not|is)\([^)]+\)|\*|[.#]?[\w-]+|\[[^\]]+\]|:[\w-]+/g)].map(([part]): Fits => {
    const rest = part.slice(1)
    // The quick look into the whole string spares most pieces the splitting. The second is still
    // needed, since `tick` is also found in `ticked`.
    if (part[0] === '.') return ({ className }) => className.includes(rest) && words(className).includes(rest)
    if (part[0] === '#') return (piece) => piece.attributes.get('id') === rest
    if (part.startsWith(':is(')) return selector(part.slice(4, -1))
    if (part.startsWith(':not(')) {
      const other = selector(part.slice(5, -1))
      return (piece) => !other(piece)
    }
    // Nothing takes the focus here: `focus` is empty and `activeElement` stays null.
    if (part === ':focus-within') return () => false
    // An unknown pseudo-class fails loudly instead of quietly finding nothing. This has to stay
    // below the cases with a colon that are known.
    if (part[0] === ':') throw new Error(`not known here: ${text}`)
    if (part === '*') return () => true
    if (part[0] !== '[') return (piece) => piece.localName === part
    // `[role]` leaves `value` undefined and asks only whether the attribute is there; `[role=""]`
    // gives an empty string, which has to be equal.
    const [, name = '', value] = /^\[([\w-]+)(?:=["']?([^"'\]]*)["']?)?\]$/.exec(part) ?? []
    return ({ attributes }) => (value === undefined ? attributes.has(name) : attributes.get(name) === value)
  })
  return (piece) => parts.every((part) => part(piece))
}

/**
 * The children form a chain with links both ways, which `insertBefore` and `removeChild` alone may
 * change. The class is kept in `className` and not in `attributes`, so `.tick` finds it, but
 * `[class]` does not.
 */
export class Piece extends Bit {
  readonly attributes = new Map<string, string>()
  firstChild: Bit | null = null
  lastChild: Bit | null = null
  className = ''
  scrollTop = 0
  value = ''
  inert = false
  disabled = false
  readonly style: Record<string, unknown> = {
    cssText: '',
    setProperty(name: string, value: unknown) {
      this[name] = value
    },
    removeProperty(name: string) {
      delete this[name]
    },
  }
  constructor(
    readonly localName: string,
    readonly namespaceURI = 'http://www.w3.org/1999/xhtml',
  ) {
    super(1)
  }
  get tagName() {
    return this.localName.toUpperCase()
  }
  /**
   * Makes a new array each time, so the tree may change while somebody walks through it.
   */
  get childNodes(): Bit[] {
    const all: Bit[] = []
    for (let bit = this.firstChild; bit; bit = bit.nextSibling) all.push(bit)
    return all
  }
  get children() {
    return this.childNodes.filter((bit): bit is Piece => bit instanceof Piece)
  }
  get firstElementChild() {
    return this.children[0]
  }
  override get textContent(): string {
    let text = ''
    for (let bit = this.firstChild; bit; bit = bit.nextSibling) text += bit.textContent
    return text
  }
  /**
   * Getter and setter have to be overridden together, as one alone would hide the other that is
   * inherited. An empty text leaves no child at all.
   */
  override set textContent(text: string) {
    while (this.firstChild) this.removeChild(this.firstChild)
    if (text) this.insertBefore(new Bit(3, text), null)
  }
  /** Vue sets HTML where nothing ever changes. It is not read: one piece stands for all of it. */
  set innerHTML(_text: string) {
    this.textContent = '' // Vue uses one template again and again
    // `appendChild` gives back what it was given, so the second piece lies inside the first.
    this.appendChild(new Piece('static')).appendChild(new Piece('static'))
  }
  get content() {
    return this
  }
  cloneNode() {
    return new Piece(this.localName)
  }
  get valueAsNumber() {
    return Number(this.value)
  }
  get dataset() {
    return { nid: this.attributes.get('data-nid') }
  }
  get classList() {
    return {
      // The set drops what is there already and keeps the order: `a b` with `b` and `c` becomes `a
      // b c`.
      add: (...names: string[]) => void (this.className = [...new Set([...words(this.className), ...names])].join(' ')),
      remove: (...names: string[]) =>
        void (this.className = words(this.className)
          .filter((name) => !names.includes(name))
          .join(' ')),
    }
  }

  insertBefore<B extends Bit>(bit: B, next: Bit | null): B {
    // Has to come before the neighbours are read. With A, B, C and B put before C again, `before`
    // would otherwise be B itself, and B would be linked to itself; this way it is A.
    bit.parentNode?.removeChild(bit)
    const before = next ? next.previousSibling : this.lastChild
    bit.parentNode = this
    bit.previousSibling = before
    bit.nextSibling = next
    if (before) before.nextSibling = bit
    else this.firstChild = bit
    if (next) next.previousSibling = bit
    else this.lastChild = bit
    return bit
  }
  appendChild<B extends Bit>(bit: B): B {
    return this.insertBefore(bit, null)
  }
  /**
   * The bit must be a child of this piece: one without neighbours sets `firstChild` and
   * `lastChild` here, whoever its parent is.
   */
  removeChild(bit: Bit) {
    const { previousSibling: before, nextSibling: next } = bit
    if (before) before.nextSibling = next
    else this.firstChild = next
    if (next) next.previousSibling = before
    else this.lastChild = before
    // After this the bit leads nowhere, so a loop that removes as it goes has to fetch the next
    // sibling first.
    bit.parentNode = bit.previousSibling = bit.nextSibling = null
    return bit
  }

  setAttribute(name: string, value: unknown) {
    if (name === 'class') this.className = String(value)
    else this.attributes.set(name, String(value))
  }
  removeAttribute(name: string) {
    // Styles are not among the attributes, so these two are deleted from the object itself; others
    // that were set stay.
    if (name === 'style') for (const one of ['display', 'pointerEvents']) delete this.style[one]
    if (name === 'class') this.className = ''
    else this.attributes.delete(name)
  }
  /**
   * A missing attribute gives null, but a missing class an empty string.
   */
  getAttribute(name: string) {
    return name === 'class' ? this.className : (this.attributes.get(name) ?? null)
  }
  hasAttribute(name: string) {
    return this.attributes.has(name)
  }

  matches(text: string) {
    return selector(text)(this)
  }
  closest(text: string): Piece | null {
    const fits = selector(text)
    return lineOf(this).find(fits) ?? null
  }
  querySelectorAll(text: string): Piece[] {
    const fits = selector(text)
    const found: Piece[] = []
    const look = (piece: Piece) => {
      for (let bit = piece.firstChild; bit; bit = bit.nextSibling)
        if (bit.nodeType === 1) {
          // A piece is added before its children are searched, which gives the order of the
          // document. The piece that was asked is not among them, though pieces around it may
          // satisfy the outer parts of the selector.
          if (fits(bit as Piece)) found.push(bit as Piece)
          look(bit as Piece)
        }
    }
    look(this)
    return found
  }
  querySelector(text: string): Piece | null {
    return this.querySelectorAll(text)[0] ?? null
  }
  getRootNode() {
    return lineOf(this).at(-1)
  }
  contains(bit: Bit | null): boolean {
    for (let one = bit; one; one = one.parentNode) if (one === this) return true
    return false
  }

  /** of two pieces of which none is within the other */
  compareDocumentPosition(other: Piece) {
    // Both lines run from the outside in, and `parts` is where they first differ. With html, body,
    // A, x and html, body, B that is 2: `body` is the last they share, and the order of A and B
    // among its children decides.
    const [mine, theirs] = [lineOf(this).toReversed(), lineOf(other).toReversed()]
    const parts = mine.findIndex((piece, i) => piece !== theirs[i])
    const siblings = mine[parts - 1]?.children ?? []
    return siblings.indexOf(theirs[parts]!) > siblings.indexOf(mine[parts]!) ? Bit.DOCUMENT_POSITION_FOLLOWING : 2
  }

  dispatchEvent(event: Tap) {
    event.target = this
    // The path is fixed before anybody hears the event, so a listener that changes the tree does
    // not change who comes next.
    const path = lineOf(this)
    const tell = (on: Listeners, capture: boolean) => {
      event.currentTarget = on as Piece
      if (!event.stopped) on.hear(event, capture)
    }
    // From the window in to the piece, then out again. The piece itself is told in both rounds,
    // and listeners of document and window share one list.
    tell(everywhere, true)
    for (const piece of path.toReversed()) tell(piece, true)
    for (const piece of path) tell(piece, false)
    tell(everywhere, false)
    return !event.prevented
  }

  append(bit: Bit) {
    this.appendChild(bit)
  }
  focus() {}
  select() {}
  click() {}
  scrollTo() {}
  scrollBy() {}
  scrollIntoView() {}
  setPointerCapture() {}
  /**
   * Nothing is laid out here, so every size and place is 0.
   */
  getBoundingClientRect() {
    return { left: 0, top: 0, width: 0, height: 0, right: 0, bottom: 0 }
  }
}
class Drawing extends Piece {}
/** a piece and all pieces around it, from the inside out */
const lineOf = (piece: Piece): Piece[] => [piece, ...(piece.parentNode ? lineOf(piece.parentNode) : [])]

/** what listens to the window */
const everywhere = new Listeners()

const body = new Piece('body')
const html = new Piece('html')
html.appendChild(body)
const document: object = {
  nodeType: 9,
  defaultView: globalThis,
  documentElement: html,
  body,
  activeElement: null,
  createElement: (name: string) => new Piece(name),
  // Drawings have a class of their own, so that `instanceof SVGElement` is true for these alone.
  createElementNS: (space: string, name: string) => new Drawing(name, space),
  createTextNode: (text: string) => new Bit(3, text),
  createComment: (text: string) => new Bit(8, text),
  querySelector: (selector: string) => html.querySelector(selector),
  querySelectorAll: (selector: string) => html.querySelectorAll(selector),
  elementsFromPoint: () => [] as Piece[],
  execCommand: () => true,
  addEventListener: everywhere.addEventListener.bind(everywhere),
  removeEventListener: everywhere.removeEventListener.bind(everywhere),
}

const kept = new Map<string, string>()
const localStorage = {
  // A missing key gives null and not undefined, as in a browser.
  getItem: (key: string) => kept.get(key) ?? null,
  setItem: (key: string, text: string) => void kept.set(key, text),
  removeItem: (key: string) => void kept.delete(key),
  clear: () => kept.clear(),
}

/** What leads to the telephone or another app leaves this one as it is. */
class Place extends URL {
  /**
   * Repeats the inherited getter, because a setter alone would hide it and `href` would read as
   * undefined.
   */
  override get href() {
    return super.href
  }
  override set href(_address: string) {}
}

Object.defineProperty(navigator, 'clipboard', { value: { writeText: async () => undefined } })

/** Takes the place of the document that the test began with, before anything draws. */
const given = {
  window: globalThis,
  document,
  localStorage,
  location: new Place('http://phone.test/'),
  innerHeight: 844,
  innerWidth: 390,
  Node: Bit,
  Element: Piece,
  HTMLElement: Piece,
  SVGElement: Drawing,
  ResizeObserver: class {
    observe() {}
    unobserve() {}
    disconnect() {}
  },
  getComputedStyle: () => ({}),
  // `setTimeout` is looked up at each call, so a test that replaces the clock also decides when
  // frames come.
  requestAnimationFrame: (fn: () => void) => setTimeout(fn, 16),
  cancelAnimationFrame: (timer: NodeJS.Timeout) => clearTimeout(timer),
  addEventListener: everywhere.addEventListener.bind(everywhere),
  removeEventListener: everywhere.removeEventListener.bind(everywhere),
}
// Defining replaces what assignment might not, such as a global with only a getter. Staying
// writable lets a test set another value later.
for (const [name, value] of Object.entries(given))
  Object.defineProperty(globalThis, name, { value, configurable: true, writable: true })
