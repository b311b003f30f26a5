/*
 * Carries out five tasks with key presses alone, judging the page by what its accessibility tree
 * says of the focused element. A Listener goes on with Tab until that line fits a pattern, and its
 * press and type build on this. The search starts wherever the focus is, so the steps of a test
 * follow the order of the stops on the page.
 */
import { expect, test, type App } from './app'

/** ms for which somebody goes round a page whose parts may still be loading */
const PATIENCE = 40_000

/** Somebody who uses the keyboard alone, and hears what the accessibility tree says. */
class Listener {
  constructor(private readonly app: App) {}

  /** what has the focus, as it is said */
  async heard() {
    // With nothing focused, or with an element that goes away during the snapshot, the answer is
    // an empty string and reach simply goes on.
    const focused = this.app.page.locator(':focus')
    // a page that is still loading may take away what has the focus
    const said = (await focused.count()) ? await focused.ariaSnapshot({ timeout: 2000 }).catch(() => '') : ''
    // The first line is the element itself, such as a button with its name; the lines below it are
    // its children.
    return said.split('\n')[0]!
  }
  /** goes on with Tab until this is heard */
  async reach(what: RegExp) {
    const passed = new Set<string>()
    // Limited by time and not by a number of stops, since a loading page can still gain some.
    for (const began = Date.now(); Date.now() - began < PATIENCE;) {
      const now = await this.heard()
      // Tested before Tab is pressed, so a focus that is already right stays where it is.
      if (what.test(now)) return now
      passed.add(now)
      await this.app.page.keyboard.press('Tab')
    }
    // The set holds each stop once, in the order first heard, which shows where the way went
    // wrong.
    throw new Error(`${what} is not reached, but\n${[...passed].join('\n')}`)
  }
  async press(what: RegExp, ...keys: string[]) {
    await this.reach(what)
    // Enter is the default; radios, checkboxes and switches are given Space by the callers.
    for (const key of keys.length ? keys : ['Enter']) await this.app.page.keyboard.press(key)
    await this.app.settled()
  }
  async type(what: RegExp, text: string) {
    await this.reach(what)
    await this.app.page.keyboard.type(text)
  }
}

test('by the keyboard alone a unit is found, set and told', async ({ app }) => {
  const by = new Listener(app)
  await app.enter('marta')
  await by.press(/"Device"/)
  await by.press(/name\/number/)
  await by.type(/searchbox/, 'room 1.02')
  await by.press(/"Search"/)
  await app.listSettled()
  await by.press(/button "Meeting room 1.02/)
  const before = await by.reach(/slider/)
  await app.page.keyboard.press('ArrowUp')
  // Heard again without Tab, so the slider itself must announce the new value.
  await expect.poll(() => by.heard()).not.toBe(before)
  await by.press(/button "Send"/)
  await expect(app.toast).toHaveText('Instruction issued')
})

test('by the keyboard alone a schedule is made', async ({ app }) => {
  const by = new Listener(app)
  await app.enter('marta')
  await app.go('pages/zef-schedule/index')
  await by.press(/New schedule/)
  await by.type(/textbox/, 'Nights')
  await by.press(/Select date/)
  await by.press(/radio "End date/, 'Space')
  await by.press(/spinbutton/, 'ArrowUp')
  await by.press(/"OK"/)
  await expect.poll(() => by.heard()).toMatch(/Select date: 20.* ~ 20/)
  await by.press(/Repeat/)
  await by.press(/radio "Every day/, 'Space')
  await by.press(/"OK"/)
  await by.press(/Next step/)
  await by.press(/checkbox "Tower A"/, 'Space')
  await by.press(/Next step/)
  await by.press(/Add device commands/)
  await by.press(/Save the command/)
  await by.press(/"Done"/)
  await expect(app.dialog).toContainText('Schedule created')
})

test('by the keyboard alone many are ticked and commanded', async ({ app }) => {
  const by = new Listener(app)
  await app.enter('frida')
  await by.press(/"Device"/)
  await by.press(/Batch control/)
  await by.press(/checkbox "Office-A1-01/, 'Space')
  await by.press(/checkbox "Office-A1-03/, 'Space')
  // The link lies before the list, so the way goes backwards: once here and at most nine times in
  // the loop. The press below would search forwards.
  await app.page.keyboard.press('Shift+Tab')
  for (let i = 0; i < 9 && !/Go to the buttons/.test(await by.heard()); i++) await app.page.keyboard.press('Shift+Tab')
  await by.press(/Go to the buttons/)
  await by.reach(/"Selected 2 devices/)
  await by.press(/"Control"/)
  await by.press(/switch "Send: Device on\/off"/, 'Space')
  await by.press(/radio "Off"/, 'Space')
  await by.press(/button "Send"/)
  await expect(app.dialog).toContainText('Office-A1-03')
})

test('by the keyboard alone a repair is ordered', async ({ app }) => {
  const by = new Listener(app)
  await app.enter('lena')
  await by.press(/Order repair/)
  await by.press(/"Submit"/)
  // No Tab is pressed while polling: the refused form has to move the focus by itself.
  await expect.poll(() => by.heard()).toMatch(/textbox "Lift name/) // the first field that lacks something
  await by.type(/textbox "Lift name/, 'Lobby lift 1')
  // Each row is a field followed by the options to pick in its sheet. The last row has none, so
  // the sheet's own preset is confirmed with OK.
  for (const [field, ...values] of [
    [/Area:/, /radio "Germany"/, /radio "Berlin"/],
    [/Fault type:/, /radio "Door keeps reopening"/],
    [/Site service time:/],
  ] as const) {
    await by.press(field)
    for (const value of values) await by.press(value, 'Space')
    await by.press(/"OK"/)
  }
  await by.type(/textbox "Address/, 'Harbour Street 1')
  await by.press(/"Submit"/)
  await expect(app.dialog).toContainText('submitted')
})

test("by the keyboard alone a day's energy is read", async ({ app }) => {
  const by = new Listener(app)
  await app.enter('marta')
  await by.press(/"Energy"/)
  await by.press(/slider/, 'End')
  // End goes to the last day, whose text must hold a date and an amount, as in "April 5, 12 kWh".
  await expect(app.page.locator(':focus')).toHaveAttribute('aria-valuetext', /^[A-Z][a-z]+ \d+, .*\d.*kWh/)
})
