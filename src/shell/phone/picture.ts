/** the formats that the cloud accepts */
export const PICTURES = ['image/png', 'image/jpeg', 'image/webp']
export const MOST_BYTES = 5_000_000
/** px; enough to read the small print of a page */
const LONGEST_SIDE = 3000

/** Shrinks a photo to what the cloud accepts. What is no picture, or cannot be drawn here, stays as it is. */
export async function fitting(file: File): Promise<File> {
  if (PICTURES.includes(file.type) && file.size <= MOST_BYTES) return file
  const photo = await createImageBitmap(file).catch(() => undefined)
  if (!photo) return file
  const scale = Math.min(1, LONGEST_SIDE / Math.max(photo.width, photo.height))
  const canvas = document.createElement('canvas')
  canvas.width = Math.round(photo.width * scale)
  canvas.height = Math.round(photo.height * scale)
  const context = canvas.getContext('2d')!
  context.fillStyle = '#fff' // behind what is transparent
  context.fillRect(0, 0, canvas.width, canvas.height)
  context.drawImage(photo, 0, 0, canvas.width, canvas.height)
  photo.close()
  const drawn = await new Promise<Blob | null>((done) => canvas.toBlob(done, 'image/jpeg', 0.85))
  return drawn ? new File([drawn], file.name.replace(/(\.\w+)?$/, '.jpg'), { type: drawn.type }) : file
}
