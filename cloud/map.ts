/*
 * Answers the map requests of the app without any outside service. mapService draws tiles as SVG
 * and serves three lookups as JSON. Places are not stored anywhere: each is worked out from its
 * grid point through chance, so searching and looking around agree on what stands where.
 */
import type { ServerResponse } from 'node:http'
import { chance } from './core/clock'

/** A stand-in for the outside map service: streets drawn on the spot, and places that are always the same. */
const STREETS = ['Pier', 'Mill', 'Lime', 'Station', 'Garden', 'Harbour', 'Market', 'Tower']
const SORTS = ['Café', 'School', 'Pharmacy', 'Car park', 'Hotel', 'Bakery', 'Library', 'Office']
const CITIES = [
  { name: 'Nordhafen', province: 'Nordhafen', at: [9.99, 53.54] },
  { name: '杭州市', province: '浙江省', at: [120.17, 30.25] },
] as const

/**
 * The words choose the entry, so the same words must be passed wherever the same choice is wanted.
 */
const pick = <T>(list: readonly T[], ...words: (string | number)[]): T =>
  list[Math.floor(chance(...words) * list.length)]!
/**
 * A single border at 60 degrees east is enough to tell the two cities apart.
 */
const cityAt = (longitude: number) => CITIES[longitude > 60 ? 1 : 0]

/** What stands nearest to a point of a grid of about a hundred metres. */
function placeAt(x: number, y: number) {
  // The grid counts thousandths of a degree: x = 9990 is 9.99. The street depends on x alone, so
  // points above one another share it.
  const [longitude, latitude] = [x / 1000, y / 1000]
  const street = `${pick(STREETS, x, 'street')} Street`
  const { name: cityname, province: pname } = cityAt(longitude)
  return {
    name: `${pick(SORTS, x, y, 'sort')} ${street}`,
    address: `${street} ${Math.floor(chance(x, y, 'number') * 90) + 1}`,
    pname,
    cityname,
    location: `${longitude.toFixed(6)},${latitude.toFixed(6)}`,
  }
}

function around(location: string) {
  const [longitude = 0, latitude = 0] = location.split(',').map(Number)
  const [x, y] = [Math.round(longitude * 1000), Math.round(latitude * 1000)]
  // Fifteen places, five across and three up. The point itself comes first, and mapService relies
  // on that when it takes the first as the nearest.
  return [0, 1, -1, 2, -2].flatMap((right) => [0, 1, -1].map((up) => placeAt(x + right, y + up)))
}

function tips(words: string, city: string) {
  const wanted = words.toLowerCase()
  // the app may ask for "杭州" and mean "杭州市"
  return CITIES.filter(({ name }) => name.startsWith(city))
    .flatMap(({ at, name, province }) =>
      Array.from({ length: 900 }, (_, i) =>
        placeAt(Math.round(at[0] * 1000) + (i % 30) - 15, Math.round(at[1] * 1000) + Math.floor(i / 30) - 15),
      ).map((place) => ({ ...place, district: province === name ? name : province + name })),
    )
    .filter(({ name, address }) => `${name} ${address}`.toLowerCase().includes(wanted))
    .slice(0, 10)
}

/** Eight blocks to a side; a nearer view shows the same streets with others between them. */
function tile(x: number, y: number): string {
  const lines = Array.from({ length: 9 }, (_, i) => {
    // Lines at the edge are 8 wide, the middle one 4, the others 2. Half of an edge line falls
    // outside, and the neighbouring tile draws that half.
    const width = i % 8 ? (i % 4 ? 2 : 4) : 8
    return `<path d="M${i * 32} 0V256M0 ${i * 32}H256" stroke="#fff" stroke-width="${width}"/>`
  })
  // Corners lie on the block lines from 0 to 160, so a park of 64 ends at 224 at most and stays
  // within its tile.
  const [px, py] = [1, 2].map((way) => Math.floor(chance(x, y, way) * 6) * 32)
  const park = chance(x, y, 'park') < 0.5 ? `<rect x="${px}" y="${py}" width="64" height="64" fill="#cfe8d2"/>` : ''
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 256 256"><rect width="256" height="256" fill="#dfe6f0"/>${park}${lines.join('')}</svg>`
}

export function mapService(path: string, query: URLSearchParams, response: ServerResponse) {
  const [, x, y] = /^\/tiles\/\d+\/(\d+)\/(\d+)$/.exec(path) ?? []
  // Both are still text here, so tile 0 passes the check. The zoom level is matched but not used.
  if (x && y)
    return void response
      .writeHead(200, { 'Content-Type': 'image/svg+xml', 'Cache-Control': 'max-age=86400' })
      .end(tile(Number(x), Number(y)))
  const location = query.get('location') ?? ''
  const [nearest] = around(location)
  // Functions, so that only the answer asked for is worked out; the tips alone go through 900
  // places for each city.
  const answers: Partial<Record<string, () => object>> = {
    '/v3/geocode/regeo': () => ({
      regeocode: {
        formatted_address: `${nearest!.address}, ${nearest!.cityname}`,
        addressComponent: { province: nearest!.pname, city: nearest!.cityname },
      },
    }),
    '/v3/place/around': () => ({ pois: around(location) }),
    '/v3/assistant/inputtips': () => ({ tips: tips(query.get('keywords') ?? '', query.get('city') ?? '') }),
  }
  const found = answers[path]
  response
    .writeHead(found ? 200 : 404, { 'Content-Type': 'application/json' })
    .end(JSON.stringify(found?.() ?? { status: '0' }))
}
