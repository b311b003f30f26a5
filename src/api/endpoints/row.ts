/** One endpoint of the cloud. The app's client and the local cloud's routes are both made from these rows. */
export interface Endpoint {
  method: 'GET' | 'POST'
  /** `{home}` is replaced by one of `homeSegments`, depending on the home that the user has chosen */
  path: string
  /** where the caller's record goes: by default the query of a GET and the body of a POST */
  asks?: 'query'
  /** fields that are always sent; the caller's own fields win */
  fixed?: Readonly<Record<string, unknown>>
  /** the call is sent only then; else `answeredHere` of the client gives an empty answer */
  only?: 'currentProject' | 'currentProjectCode' | 'withHeatPumps' | 'withProjectId' | 'domestic'
  /** a service with an address of its own */
  host?: 'chat'
  /** somebody decides it, and afterwards a record is another or a machine does something else */
  changes?: true
  /** it changes nothing, but somebody has tapped a button for it: they hear also of a refusal without words */
  tapped?: true
  /** what others have changed since the caller has read it would be lost */
  replaces?: true
  /** it names a stored record, and does whatever that says by now */
  acts?: true
  /** what it deletes can't be brought back */
  removes?: true
}

/** A list that comes page by page. */
export interface Paged extends Endpoint {
  pages: true
  /** who reads the whole of a very long list asks for so many rows a page first: a cloud may give fewer, or refuse */
  most?: number
}

type More = Omit<Endpoint, 'method' | 'path'>

export const get = (path: string, more?: More): Endpoint => ({ method: 'GET', path, ...more })
export const post = (path: string, more?: More): Endpoint => ({ method: 'POST', path, ...more })

/** Each page has as many `rows`, and no call may ask for more; without a number the cloud decides. */
export const paged = (endpoint: Endpoint, rows?: number, most?: number): Paged => ({
  ...endpoint,
  pages: true,
  most,
  ...(rows && { fixed: { ...endpoint.fixed, pageSize: rows } }),
})

/** What changes something goes through `useChange` or `useSaving`; lint and tests find these rows by this word. */
export const change = (path: string, more?: More & { method?: 'GET' }): Endpoint => ({
  method: 'POST',
  changes: true,
  path,
  ...more,
})

/**
 * The same for what stores a record, a list or a value in place of the old one. `useSaving` and its like send it: they
 * keep what others have changed since it was read.
 */
export const replace = (path: string, more?: More): Endpoint => change(path, { ...more, replaces: true })

/**
 * The same for what is done by a stored record: it is run, or switched on. `useActing` sends it, and looks first whether
 * others have changed what the record says.
 */
export const act = (path: string, more?: More & { method?: 'GET' }): Endpoint => change(path, { ...more, acts: true })

/** The same for what can't be brought back afterwards. `useRemoving` sends it, and always asks first. */
export const remove = (path: string, more?: More & { method?: 'GET' }): Endpoint =>
  act(path, { ...more, removes: true })

/** what `{home}` can stand for */
export const homeSegments = { ywmodel: 'app/energy/stat', nhmodel: 'appHome' } as const
