import { AREAS } from './certification'
import { serve, type Call } from './core/serve'
import { citiesOf, COUNTRIES } from './setup'

interface Area {
  code: string
  name: string
  children?: Area[]
}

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

serve({
  areaTree: (_ask, call) => areasIn(call),
  getLiftArea: ({ addressCode }, call) =>
    (addressCode ? inside(areasIn(call), addressCode) : areasIn(call)).map(({ code, name, children }) => ({
      code,
      name,
      hasChildren: !!children?.length,
    })),
})
