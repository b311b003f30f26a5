import { expect, test, type App } from './app'

const firstCard = async (app: App, list: string) => {
  await app.go(list)
  await app.front.locator('article .name').first().tap()
}
/** pages with readings, settings and shares, and the way of somebody to each */
const pages: Record<string, [who: string, way: (app: App) => Promise<void>]> = {
  'the list of units': ['marta', (app) => app.go('pages/zef-device/index')],
  'one unit': ['marta', (app) => firstCard(app, 'pages/zef-device/index')],
  'the home of heat pumps': ['otto', async (app) => expect(app.front).toContainText('%')],
  'one chiller': [
    'hanna',
    async (app) => {
      await app.front.locator('.slides').evaluate((slides) => slides.scrollTo(slides.scrollWidth, 0))
      await app.button('I got it!').tap()
      await app.front.getByRole('button', { name: 'Chiller 1', exact: false }).first().tap()
    },
  ],
}

for (const [name, [who, way]] of Object.entries(pages))
  test(`where decimals have a comma, ${name} shows none with a point`, async ({ app, page }) => {
    await page.addInitScript(() => {
      const { toLocaleString } = Number.prototype
      Number.prototype.toLocaleString = function (_, options) {
        return toLocaleString.call(this, 'de', options)
      }
    })
    await app.enter(who)
    await way(app)
    await expect(app.front).toContainText(/\d,\d/)
    // figures stand at the beginning of a line or before a unit, names of rooms do not: "Office 1.01"
    const lines = (await app.front.innerText()).split('\n')
    const raw = /^-?\d+\.\d{1,2}(?!\d)|\.\d{1,2} ?[℃%]/ // with three digits behind it the point stands between thousands
    expect(lines.filter((line) => raw.test(line))).toEqual([])
  })
