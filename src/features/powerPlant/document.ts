import { viewerAddress } from '@/features/reports/report'
import { open } from '@/shell/stack'

/** Opens a document of the power plant to read. */
export const openDocument = (address: string, title: string) =>
  open('pages/web-view/common', { url: viewerAddress(address) ?? '', title })
