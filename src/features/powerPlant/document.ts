/*
 * Opens a document by its address. On Android a file with a known ending goes to the phone's
 * viewer first; if that fails, a PDF falls through to the web-view page. Elsewhere PDFs use that
 * page and other types a new window.
 */
import { Capacitor } from '@capacitor/core'
import { webAddress } from '@/components/webFrame'
import { viewerAddress } from '@/features/reports/report'
import { t } from '@/locale'
import { loading, toast } from '@/shell/notices'
import { showFile } from '@/shell/phone/files'
import { open } from '@/shell/stack'
import { fileAt } from '@/utils/address'

/** Opens a document of the power plant: where there is one in the phone's viewer, which knows more than PDFs. */
export async function openDocument(address: string, title: string) {
  const url = webAddress(address)
  const file = url ? fileAt(url) : ''
  // "Plan.PDF" gives ".pdf"; without an ending the document is treated as a PDF.
  const [type] = /\.\w{2,5}$/.exec(file.toLowerCase()) ?? []
  const isPdf = !type || type === '.pdf'
  if (url && type && Capacitor.getPlatform() === 'android') {
    const done = loading(t('common.loading'))
    try {
      // Without await a rejection would escape the catch, and the loading notice would close at
      // once.
      return await showFile(url.href, file)
    } catch {
      if (!isPdf) return toast(t('page.phone.noViewer'))
    } finally {
      done()
    }
  }
  if (isPdf) open('pages/web-view/common', { url: viewerAddress(address) ?? '', title })
  else window.open(url, '_blank', 'noopener')
}
