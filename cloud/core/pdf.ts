import { createHmac, randomBytes } from 'node:crypto'
import type { ServerResponse } from 'node:http'
import type { Call } from './serve'

const WIDTH = 595
const HEIGHT = 842
const MARGIN = 56
const LEADING = 18
const PER_PAGE = Math.floor((HEIGHT - 2 * MARGIN) / LEADING)

const utf16 = (text: string) => Buffer.from(text, 'utf16le').swap16().toString('hex')

/** Latin letters in one font, all others in a Chinese one; both are left to the viewer to bring. */
const shown = (text: string, size: number) =>
  (text.match(/[ -~\u00a0-\u00ff]+|[^ -~\u00a0-\u00ff]+/g) ?? [])
    .map((run) =>
      /[ -~\u00a0-\u00ff]/.test(run)
        ? `/F1 ${size} Tf <${Buffer.from(run, 'latin1').toString('hex')}> Tj`
        : `/F2 ${size} Tf <${utf16(run)}> Tj`,
    )
    .join(' ')

/** A plain document in A4: a title, and lines that are not broken (some 90 Latin letters or 45 Chinese fit). */
export function pdf(title: string, lines: readonly string[]): Buffer {
  const rows = [shown(title, 18), '', ...lines.map((line) => shown(line, 11))]
  const pages = Array.from({ length: Math.ceil(rows.length / PER_PAGE) }, (_, i) =>
    rows.slice(i * PER_PAGE, (i + 1) * PER_PAGE),
  )
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    `<< /Type /Pages /Count ${pages.length} /Kids [${pages.map((_, i) => `${8 + 2 * i} 0 R`).join(' ')}] >>`,
    `<< /Title <feff${utf16(title)}> >>`,
    '<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica /Encoding /WinAnsiEncoding >>',
    '<< /Type /Font /Subtype /Type0 /BaseFont /STSong-Light /Encoding /UniGB-UTF16-H /DescendantFonts [6 0 R] >>',
    '<< /Type /Font /Subtype /CIDFontType0 /BaseFont /STSong-Light /DW 1000 /CIDSystemInfo << /Registry (Adobe) /Ordering (GB1) /Supplement 4 >> /FontDescriptor 7 0 R >>',
    '<< /Type /FontDescriptor /FontName /STSong-Light /Flags 6 /FontBBox [-25 -254 1000 880] /ItalicAngle 0 /Ascent 880 /Descent -120 /CapHeight 880 /StemV 93 >>',
    ...pages.flatMap((page, i) => {
      const text = `BT ${LEADING} TL ${MARGIN} ${HEIGHT - MARGIN} Td\n${page.map((row) => `${row} T*`).join('\n')}\nET`
      return [
        `<< /Type /Page /Parent 2 0 R /MediaBox [0 0 ${WIDTH} ${HEIGHT}] /Resources << /Font << /F1 4 0 R /F2 5 0 R >> >> /Contents ${9 + 2 * i} 0 R >>`,
        `<< /Length ${text.length} >>\nstream\n${text}\nendstream`,
      ]
    }),
  ]
  let file = '%PDF-1.4\n'
  const places = objects.map((object, i) => {
    const place = file.length
    file += `${i + 1} 0 obj\n${object}\nendobj\n`
    return `${String(place).padStart(10, '0')} 00000 n \n`
  })
  const size = objects.length + 1
  return Buffer.from(
    `${file}xref\n0 ${size}\n0000000000 65535 f \n${places.join('')}trailer\n<< /Size ${size} /Root 1 0 R /Info 3 0 R >>\nstartxref\n${file.length}\n%%EOF\n`,
  )
}

/** Makes the document that an id means, or nothing. */
type Writer = (id: string, language: Call['language']) => Buffer | undefined
const writers = new Map<string, Writer>()
export const addReports = (sort: string, write: Writer) => void writers.set(sort, write)

const secret = randomBytes(16)
const FOLDER = '/files/reports/'
const signature = (path: string, language: string) =>
  createHmac('sha256', secret).update(`${path} ${language}`).digest('hex').slice(0, 32)

/** The address of one report. It opens without a session, since viewers have none and people pass it on. */
export function reportLink(sort: string, id: string, { language, origin = '' }: Call): string {
  const path = `${FOLDER}${sort}/${id}.pdf`
  return `${origin}${path}?lang=${language}&sign=${signature(path, language)}`
}

/** Answers a request for such an address; false when it is none. */
export function sendReport(path: string, query: URLSearchParams, response: ServerResponse): boolean {
  if (!path.startsWith(FOLDER)) return false
  const [sort = '', id = ''] = path.slice(FOLDER.length, -4).split('/')
  const language = query.get('lang') === 'cn' ? 'cn' : 'en'
  const file = query.get('sign') === signature(path, language) ? writers.get(sort)?.(id, language) : undefined
  // the viewer may run in a frame without an origin of its own
  const headers = { 'Content-Type': 'application/pdf', 'Access-Control-Allow-Origin': '*' }
  if (file) response.writeHead(200, headers).end(file)
  else response.writeHead(404).end()
  return true
}
