/**
 * A moment on the project's clock, "2026-03-09 08:05:00". The cloud may send it in any form; the client writes it so. A
 * time that is shown as it comes is a plain text.
 */
export type Time = string

/**
 * What the cloud knows a record by. It is sent back as it came: a long one would lose digits as a number. `isSameId`
 * compares two of them.
 */
export type Id = string | number

/** The body of every answer of the cloud. */
export interface Envelope<T = unknown> {
  success?: boolean
  errorCode?: number | string
  errorMsg?: string
  data?: T
  /** paged answers */
  totalCount?: number
  totalPages?: number
  pageIndex?: number
  pageSize?: number
}

/** Which page of a list is asked for. The catalogue of endpoints says how many rows it has. */
export interface Paging {
  pageIndex?: number
}
