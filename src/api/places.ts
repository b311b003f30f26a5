import { build } from '@/config/build'
import { send } from '@/shell/phone/http'

/** The map service of another company: pictures of the map, and places. It is sent the question alone, no session. */
export interface Point {
  longitude: number
  latitude: number
}
export interface FoundPlace {
  name: string
  address?: string
  province?: string
  city?: string
  district?: string
  longitude: string
  latitude: string
}

const root = () => new URL(`${build.MAP_URL.replace(/\/+$/, '')}/`, location.origin)
export const tileAddress = (zoom: number, x: number, y: number) => new URL(`tiles/${zoom}/${x}/${y}`, root()).href

const written = ({ longitude, latitude }: Point) => `${longitude.toFixed(6)},${latitude.toFixed(6)}`

/** An empty answer if the service does not respond: the user can type a place instead. */
async function ask<T>(path: string, query: Record<string, string>): Promise<Partial<T>> {
  const url = new URL(path, root())
  url.search = String(new URLSearchParams({ key: build.MAP_KEY, ...query }))
  try {
    const response = await send(url, { signal: AbortSignal.timeout(15_000) })
    return ((await response.json()) as Partial<T> | null) ?? {}
  } catch {
    return {}
  }
}

// for what it does not know the service sends an empty list
const text = (value: unknown) => (typeof value === 'string' ? value : '')
const pointOf = (location: unknown) => {
  const [longitude = '', latitude = ''] = text(location).split(',')
  return { longitude, latitude }
}

/** The place at a point. */
export async function placeAt(point: Point): Promise<FoundPlace | undefined> {
  const { regeocode } = await ask<{
    regeocode: { formatted_address?: unknown; addressComponent?: { province?: unknown; city?: unknown } }
  }>('v3/geocode/regeo', { location: written(point) })
  const name = text(regeocode?.formatted_address)
  if (!name) return undefined
  const province = text(regeocode?.addressComponent?.province)
  return {
    name,
    province,
    city: text(regeocode?.addressComponent?.city) || province,
    ...pointOf(written(point)),
  }
}

type Row = Readonly<Record<'name' | 'pname' | 'cityname' | 'address' | 'district' | 'location', unknown>>

export async function placesAround(point: Point): Promise<FoundPlace[]> {
  const { pois = [] } = await ask<{ pois: Row[] }>('v3/place/around', { location: written(point) })
  return pois.map((row) => ({
    name: text(row.name),
    address: text(row.address),
    province: text(row.pname),
    city: text(row.cityname),
    ...pointOf(row.location),
  }))
}

/** "浙江省杭州市西湖区" names a province and a city; "上海市浦东新区", and any place abroad, are a province themselves. */
export function splitDistrict(district: string) {
  const province = /^.*?(省|自治区)/.exec(district)?.[0] ?? ''
  const rest = district.slice(province.length)
  const city = /^.*?市/.exec(rest)?.[0] ?? rest
  return { province: province || city, city }
}

/** Places by a part of their name. */
export async function findPlaces(keywords: string, city = ''): Promise<FoundPlace[]> {
  const query = { keywords, ...(city && { city }) }
  const { tips = [] } = await ask<{ tips: Row[] }>('v3/assistant/inputtips', query)
  return tips.map((row) => ({
    name: text(row.name),
    address: text(row.address),
    district: text(row.district),
    ...splitDistrict(text(row.district)),
    ...pointOf(row.location),
  }))
}
