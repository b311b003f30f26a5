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

/** What a list call asks for. */
export interface Paging {
  pageIndex?: number
  pageSize?: number
}
