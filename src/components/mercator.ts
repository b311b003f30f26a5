/** Where a point of the earth lies on a square map of it, whose sides go from 0 to 1. */
export interface Spot {
  x: number
  y: number
}

export const TILE = 256

export function toSpot(longitude: number, latitude: number): Spot {
  const sin = Math.sin((latitude * Math.PI) / 180)
  return { x: longitude / 360 + 0.5, y: 0.5 - Math.log((1 + sin) / (1 - sin)) / (4 * Math.PI) }
}

export const toPoint = ({ x, y }: Spot) => ({
  longitude: (x - 0.5) * 360,
  latitude: (Math.atan(Math.sinh((0.5 - y) * 2 * Math.PI)) * 180) / Math.PI,
})

/** The tiles that fill a box around a spot, each with its place in the box. */
export function tilesIn(centre: Spot, zoom: number, width: number, height: number, nearest: number) {
  const level = Math.min(Math.round(zoom), nearest)
  const many = 2 ** level
  const size = TILE * 2 ** (zoom - level)
  const [left, top] = [centre.x * many * size - width / 2, centre.y * many * size - height / 2]
  const tiles: { key: string; level: number; x: number; y: number; left: number; top: number; size: number }[] = []
  for (let y = Math.max(0, Math.floor(top / size)); y < many && y * size < top + height; y++)
    for (let x = Math.floor(left / size); x * size < left + width; x++)
      tiles.push({
        key: `${level}/${x}/${y}`,
        level,
        x: ((x % many) + many) % many, // the map goes on around the world
        y,
        left: x * size - left,
        top: y * size - top,
        size,
      })
  return tiles
}
