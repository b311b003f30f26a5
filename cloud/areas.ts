import type { Site } from './model/machines'
import { serve, serveOpen, type Call } from './core/serve'

interface Area {
  code: string
  name: string
  children?: Area[]
}

export const COUNTRIES = [
  { code: 'DE', name: 'Germany', zone: 1, cities: ['Berlin', 'Hamburg', 'Munich', 'Nordhafen'] },
  { code: 'ES', name: 'Spain', zone: 1, cities: ['Barcelona', 'Madrid', 'Valencia'] },
  { code: 'FR', name: 'France', zone: 1, cities: ['Lyon', 'Marseille', 'Paris'] },
  { code: 'GB', name: 'United Kingdom', zone: 0, cities: ['Leeds', 'London'] },
  { code: 'US', name: 'United States', zone: -5, cities: ['Boston', 'New York', 'Philadelphia'] },
  { code: 'CN', name: 'China', zone: 8, cities: ['Beijing', 'Hangzhou', 'Shanghai'] },
] as const
export const citiesOf = (code: unknown) =>
  COUNTRIES.find((one) => one.code === code)?.cities.map((name, i) => ({ id: `${String(code)}-${i + 1}`, name })) ?? []

const area = (code: string, name: string, children: { code: string; name: string }[]) => ({ code, name, children })
const AREAS = (
  [
    ['11', '北京市', [['01', '北京市', ['东城区', '西城区', '朝阳区', '海淀区']]]],
    ['31', '上海市', [['01', '上海市', ['黄浦区', '徐汇区', '静安区', '浦东新区']]]],
    [
      '33',
      '浙江省',
      [
        ['01', '杭州市', ['上城区', '西湖区', '滨江区', '余杭区']],
        ['02', '宁波市', ['海曙区', '江北区', '鄞州区']],
      ],
    ],
    [
      '44',
      '广东省',
      [
        ['01', '广州市', ['越秀区', '天河区', '番禺区']],
        ['03', '深圳市', ['福田区', '南山区', '宝安区']],
      ],
    ],
  ] as [string, string, [string, string, string[]][]][]
).map(([province, name, cities]) =>
  area(
    province,
    name,
    cities.map(([city, title, districts]) =>
      area(
        province + city,
        title,
        districts.map((one, i) => ({ code: `${province}${city}0${i + 1}`, name: one })),
      ),
    ),
  ),
)

/** Areas for an order or a project; the code of each begins with that of the area around it. */
const areasIn = ({ language }: Call): Area[] =>
  language === 'cn'
    ? AREAS
    : COUNTRIES.map(({ code, name }) => ({
        code,
        name,
        children: citiesOf(code).map((city) => ({ code: city.id, name: city.name })),
      }))

const inside = (areas: readonly Area[], code: string): readonly Area[] =>
  areas.flatMap((area) => (area.code === code ? (area.children ?? []) : inside(area.children ?? [], code)))

/** Where a project is that was told by a district, a city or a province. */
export function placeOf(code: string): Pick<Site, 'areaId' | 'areaName' | 'completeAreaName'> {
  const pathTo = (areas: readonly Area[]): Area[] => {
    const area = areas.find((one) => code.startsWith(one.code))
    return area ? [area, ...pathTo(area.children ?? [])] : []
  }
  const path = pathTo(AREAS)
  const names = path.map(({ name }) => name)
  return path.length
    ? { areaId: path.at(-1)!.code, areaName: names[1] ?? names[0], completeAreaName: names.slice(0, 2).join(', ') }
    : {}
}

serveOpen({ getCountryTree: () => AREAS })
serve({
  getCountryList: () => COUNTRIES.map(({ code, name }) => ({ code, nameEn: name })),
  getCityList: ({ country }) => citiesOf(country),
  areaTree: (_ask, call) => areasIn(call),
  getLiftArea: ({ addressCode }, call) =>
    (addressCode ? inside(areasIn(call), addressCode) : areasIn(call)).map(({ code, name, children }) => ({
      code,
      name,
      hasChildren: !!children?.length,
    })),
})
