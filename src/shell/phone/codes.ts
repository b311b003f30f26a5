/** Finds QR and bar codes in a picture. Some browsers bring one. */
interface CodeReader {
  detect(source: HTMLVideoElement): Promise<{ rawValue: string }[]>
}
interface BuiltInReader {
  new (): CodeReader
  getSupportedFormats(): Promise<string[]>
}

/** Whether there may be a camera: over plain http browsers offer none. */
export const canScan = () => !!navigator.mediaDevices

export async function codeReader(): Promise<CodeReader> {
  const BuiltIn = (globalThis as { BarcodeDetector?: BuiltInReader }).BarcodeDetector
  // some phones bring one that supports no format
  if (BuiltIn && (await BuiltIn.getSupportedFormats().catch((): string[] => [])).includes('qr_code'))
    return new BuiltIn()
  const [{ BarcodeDetector, prepareZXingModule }, { default: wasm }] = await Promise.all([
    import('barcode-detector/ponyfill'),
    import('zxing-wasm/reader/zxing_reader.wasm?url'),
  ])
  prepareZXingModule({ overrides: { locateFile: () => wasm } })
  return new BarcodeDetector()
}
