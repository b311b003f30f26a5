import { AREAS } from './certification'
import { serve } from './core/serve'
import { citiesOf, COUNTRIES } from './setup'

/** Areas for an order or a project; the code of each begins with that of the area around it. */
serve({
  areaTree: (_ask, { language }) =>
    language === 'cn'
      ? AREAS
      : COUNTRIES.map(({ code, name }) => ({
          code,
          name,
          children: citiesOf(code).map((city) => ({ code: city.id, name: city.name })),
        })),
})
