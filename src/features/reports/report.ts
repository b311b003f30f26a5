import { webAddress } from '@/components/webFrame'
import { build } from '@/config/build'

/** A finished report that can be read and passed on. */
export interface Report {
  readonly name: string
  /** a PDF that opens without a session */
  readonly url: string
  readonly startDate: string
  readonly endDate: string
}

/** The two pages of the PDF viewer. */
export type Viewer = 'pdfviewer' | 'preview-pdf'

/** The viewer takes a report's address in two parts: up to its query as `url`, and the query as further fields. */
export function viewerAddress(url: string, viewer: Viewer = 'pdfviewer'): string | undefined {
  const report = webAddress(url)
  if (!report) return undefined
  const { origin, pathname, search } = report
  const path = pathname.replace(/%(?![\da-f]{2})/gi, '%25').replaceAll('&', '%26')
  const fields = [`url=${origin}${path}`, search.slice(1)].filter(Boolean)
  return new URL(`${build.PDF_VIEWER}#/pages/${viewer}/index?${fields.join('&')}`, location.href).href
}
