import { registerPlugin } from '@capacitor/core'

/** Its other side is `FilePlugin.java`. */
interface AndroidFiles {
  download(
    file: { url: string; name: string },
    heard: (told: { percent: number; over: boolean } | null, error?: unknown) => void,
  ): Promise<string>
  open(file: { name: string }): Promise<void>
  install(file: { name: string }): Promise<void>
}
const android = registerPlugin<AndroidFiles>('Files')

const download = (url: string, name: string, progress?: (percent: number) => void) =>
  new Promise<void>((resolve, reject) => {
    void android.download({ url, name }, (told, error) => {
      if (!told) return reject(new Error('the download has failed', { cause: error }))
      progress?.(told.percent)
      if (told.over) resolve()
    })
  })

/** Downloads a file to an Android phone and shows it in the app that the phone has for it. */
export async function showFile(url: string, name: string) {
  await download(url, name)
  await android.open({ name })
}

/** Downloads a build of this app to an Android phone and hands it to the installer, which asks the user. */
export async function installBuild(url: string, progress: (percent: number) => void) {
  const name = 'update.apk'
  await download(url, name, progress)
  await android.install({ name })
}
