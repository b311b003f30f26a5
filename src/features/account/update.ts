import { Capacitor } from '@capacitor/core'
import { reactive } from 'vue'
import type { AppVersion } from '@/api/calls/user'
import { build, isDomestic } from '@/config/build'
import { device } from '@/shell/phone/device'
import { installBuild } from '@/shell/phone/files'
import { addressOf } from '@/utils/address'

/** The download of a new version. It is kept here, since it goes on when its dialog or page is closed. */
export const download = reactive({ percent: undefined as number | undefined, failed: false })

/**
 * Accepts only addresses where nobody on the way can change the package. The phone's installer checks its signature.
 */
export function packageAddress(text: string | undefined, base = location.href): URL | undefined {
  const url = addressOf(text, base)
  const ownMachine = url?.protocol === 'http:' && ['localhost', '127.0.0.1'].includes(url.hostname)
  return url?.protocol === 'https:' || ownMachine ? url : undefined
}

/** Uses `XMLHttpRequest`, which reports the progress. */
const fetched = (url: URL, progress: (percent: number) => void) =>
  new Promise<Blob>((resolve, reject) => {
    const request = new XMLHttpRequest()
    request.open('GET', url)
    request.responseType = 'blob'
    request.onprogress = ({ loaded, total }) => total && progress(Math.floor((loaded / total) * 100))
    request.onload = () =>
      request.status === 200 ? resolve(request.response as Blob) : reject(new Error(`status ${request.status}`))
    request.onerror = () => reject(new Error('no answer'))
    request.send()
  })

function handToPhone(href: string, name?: string) {
  const link = document.createElement('a')
  link.href = href
  if (name) link.download = name
  link.click()
}

async function downloadPackage(address: string | undefined) {
  const url = packageAddress(address)
  download.failed = !url
  if (!url || download.percent !== undefined) return
  const progress = (percent: number) => (download.percent = percent)
  progress(0)
  try {
    if (Capacitor.isNativePlatform()) return await installBuild(url.href, progress)
    const file = URL.createObjectURL(await fetched(url, progress))
    handToPhone(file, url.pathname.split('/').pop())
    setTimeout(() => URL.revokeObjectURL(file), 60_000)
  } catch (error) {
    console.warn(error)
    download.failed = true
  } finally {
    download.percent = undefined
  }
}

/** Gets the new version in the way of the platform. Returns true if the dialog that offered it can close. */
export async function update({ fileUrl }: AppVersion): Promise<boolean> {
  const { system } = await device()
  if (system === 'android' && isDomestic) {
    await downloadPackage(fileUrl)
    return !download.failed
  }
  if (!Capacitor.isNativePlatform()) {
    location.reload() // in a browser the newest build is the one that the server hands out
    return false // closing the dialog would go back in the browser's history, which cancels the reload
  } else if (system === 'ios') {
    download.failed = !build.STORE_ID
    if (build.STORE_ID) handToPhone(`https://apps.apple.com/cn/app/id${build.STORE_ID}`)
  } else {
    const { App } = await import('@capacitor/app')
    handToPhone(`market://details?id=${(await App.getInfo()).id}`)
  }
  return !download.failed
}
