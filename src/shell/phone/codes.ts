/** Finds codes in a picture, as some browsers can by themselves. */
interface CodeReader {
  detect(source: HTMLVideoElement): Promise<{ rawValue: string }[]>
}
interface OwnReader {
  new (): CodeReader
  getSupportedFormats(): Promise<string[]>
}

/** Needs a camera of any kind; http addresses of other machines have none. */
export const canScan = () => !!navigator.mediaDevices

export async function codeReader(): Promise<CodeReader> {
  const Own = (globalThis as { BarcodeDetector?: OwnReader }).BarcodeDetector
  // some phones have one that reads nothing
  if (Own && (await Own.getSupportedFormats().catch((): string[] => [])).includes('qr_code')) return new Own()
  const [{ BarcodeDetector, prepareZXingModule }, { default: wasm }] = await Promise.all([
    import('barcode-detector/ponyfill'),
    import('zxing-wasm/reader/zxing_reader.wasm?url'),
  ])
  prepareZXingModule({ overrides: { locateFile: () => wasm } })
  return new BarcodeDetector()
}
