import { expect, test } from 'vitest'
import { nextTick, ref } from 'vue'
import type { ActionItem } from '@/api/calls/control'
import { useCommandEditor, type EditorOptions } from './editor'
import { LISTED, UNSET, type CommandSpec, type Scene, type Values } from './spec'
import { inWords, nothing } from './rows'

interface Unit {
  nid?: string
  controllable?: boolean
  vrfIndoorTypeName?: string
}
const values = (...all: string[]) => all.map((val) => ({ val, desc: { i18n: `v${val}` } }))

const offered: ActionItem[] = [
  { name: 'onOff', value: '1', propertyEnums: values('0', '1') },
  { name: 'runMode', value: '3', propertyEnums: values('1', '2', '3', '6') },
  {
    name: 'tempSetting',
    value: '28',
    limit: { min: 16, max: 30, step: 0.5 },
    relateCtrl: [
      {
        fromCtrlName: 'runMode',
        value: [
          { masterValue: '2', limit: { min: 17, max: 26, step: 0.5 } },
          { masterValue: '3', limit: { min: 16, max: 28, step: 0.5 } },
        ],
      },
    ],
  },
  {
    name: 'fan7SpeedSetting',
    value: '',
    propertyEnums: values('1', '2'),
    isShow: false,
    showRuleScript: 'contains(unit, "Duct")',
  },
  { name: 'lockLimit', value: '20' },
  { name: 'isLock', value: '0', propertyEnums: values('0', '1') },
]

const row = { title: 'common.back', sign: nothing, log: inWords } as const
const options = { ...row, section: 'normal', look: 'options', chip: nothing } as const
const figure = { title: 'common.back', look: 'figure', unit: '℃', log: inWords } as const
const spec: CommandSpec<Unit> = {
  load: async () => offered,
  commands: {
    onOff: { ...options, look: 'power', usual: '1' },
    runMode: { ...options, usual: '2' },
    tempSetting: { ...figure, mode: 'runMode', section: 'normal', usual: '26', chip: nothing },
    fan7SpeedSetting: { ...options, usual: '1' },
    isLock: { ...row, section: 'lock', look: 'lock', usual: 'unset' },
    lockLimit: { ...figure, section: 'lock', usual: '26', inside: { box: 'isLock', while: ['1'] } },
  },
  power: 'onOff',
  barred: ({ runMode }) => (runMode === '1' ? ['tempSetting'] : runMode === '6' ? ['fan7SpeedSetting'] : []),
}

async function editor(options: EditorOptions<Unit>) {
  const made = useCommandEditor(spec, options)
  await made.load()
  return made
}
const names = (list: { name: string; value: unknown }[]) => list.map(({ name, value }) => `${name}=${value}`).join(' ')

test('one unit is shown with its own values and told only what somebody sets', async () => {
  const one = await editor({ scene: 'single', units: [{ nid: '1', controllable: true }] })
  expect([one.values.tempSetting, one.output('normal'), one.output('lock')]).toEqual(['28', [], []])
  one.set('runMode', '2')
  expect(names(one.output('normal')), 'the new mode does not reach 28').toBe('runMode=2 tempSetting=17')
  one.set('runMode', '1')
  expect(names(one.output('normal'))).toBe('runMode=1')
  one.set('runMode', '3')
  expect([one.output('normal'), one.values.tempSetting, one.changed.value.normal]).toEqual([[], '28', false])
  one.set('tempSetting', '20')
  one.set('runMode', '2')
  expect(names(one.output('normal')), 'which another mode takes as well').toBe('runMode=2 tempSetting=20')
  one.set('onOff', '0')
  expect(names(one.output('normal'))).toBe('onOff=0')
  one.set('isLock', '1')
  expect(names(one.output('lock')), 'a lock goes with its limit').toBe('isLock=1 lockLimit=20')
})

test('while a command is on its way the page follows the unit, and keeps what is set meanwhile', async () => {
  const now = { runMode: '3', tempSetting: '28' }
  const load = async () => offered.map((item) => ({ ...item, value: now[item.name as 'runMode'] ?? item.value }))
  const one = useCommandEditor({ ...spec, load }, { scene: 'single', units: [{ nid: '1', controllable: true }] })
  await one.load()
  one.set('tempSetting', '21')
  const done = one.sending(one.output('normal'))
  expect([one.unsent(), one.unsent(true)], 'what is under way goes on without the page').toEqual([true, false])
  one.set('isLock', '1')
  one.set('tempSetting', '22')
  expect(one.unsent(true)).toBe(true)
  done()
  expect(names(one.output('normal'))).toBe('tempSetting=22')
  one.sending(one.output('normal'))()
  Object.assign(now, { runMode: '2', tempSetting: '24' }) // changed by somebody else
  await one.load(true)
  expect([one.values.runMode, one.values.tempSetting, one.output('normal')]).toEqual(['2', '24', []])
  expect(names(one.output('lock'))).toBe('isLock=1 lockLimit=20')

  one.set('tempSetting', '23')
  one.set('onOff', '0')
  const off = one.sending(one.output('normal'))
  one.set('onOff', '1') // the value that it had before "off" was sent
  off()
  expect(names(one.output('normal')), 'only "off" was told').toBe('onOff=1')
  expect(one.values.tempSetting).toBe('24')
  await one.load()

  one.set('tempSetting', '18')
  Object.assign(now, { runMode: '1' })
  await one.load(true)
  expect(one.output('normal'), 'the fan has no temperature').toEqual([])
  await one.load()
  expect([one.values.tempSetting, one.changed.value.lock]).toEqual(['24', false])
})

test('what is set while the unit is looked at once more, before it is told, remains to be sent', async () => {
  const one = await editor({ scene: 'single', units: [{ nid: '1', controllable: true }] })
  one.set('tempSetting', '20')
  const atTheTap = one.output('normal')
  one.set('runMode', '2')
  one.set('tempSetting', '21')
  one.sending(atTheTap)()
  expect(names(one.output('normal'))).toBe('runMode=2 tempSetting=21')
})

test('what the unit has done is not left to be sent, though no answer said that it was done', async () => {
  const now = { onOff: '1', tempSetting: '28' }
  const load = async () => offered.map((item) => ({ ...item, value: now[item.name as 'onOff'] ?? item.value }))
  const one = useCommandEditor({ ...spec, load }, { scene: 'single', units: [{ nid: '1', controllable: true }] })
  await one.load()
  one.set('tempSetting', '21')
  one.set('onOff', '0')
  one.sending(one.output('normal')) // its answer is lost
  await one.load(true)
  expect([names(one.output('normal')), one.unsent()], 'it has not obeyed yet').toEqual(['onOff=0', true])
  now.onOff = '0'
  await one.load(true)
  expect([one.output('normal'), one.unsent(), one.values.tempSetting]).toEqual([[], false, '28'])
})

test('a temperature that was set for another mode than the one that was sent does not come back', async () => {
  const now = { runMode: '3', tempSetting: '24' }
  const load = async () => offered.map((item) => ({ ...item, value: now[item.name as 'runMode'] ?? item.value }))
  const one = useCommandEditor({ ...spec, load }, { scene: 'single', units: [{ nid: '1', controllable: true }] })
  await one.load()
  one.set('tempSetting', '16')
  one.set('runMode', '2')
  expect(one.values.tempSetting, 'cooling does not reach 16').toBe('24')
  one.sending(one.output('normal'))
  one.set('runMode', '6')
  expect(one.values.tempSetting).toBe('24')
})

test('a temperature that was set for one mode is not sent once others have chosen another', async () => {
  const now = { runMode: '3', tempSetting: '24' }
  const load = async () => offered.map((item) => ({ ...item, value: now[item.name as 'runMode'] ?? item.value }))
  const one = useCommandEditor({ ...spec, load }, { scene: 'single', units: [{ nid: '1', controllable: true }] })
  await one.load()
  one.set('tempSetting', '20')
  Object.assign(now, { runMode: '2', tempSetting: '25' })
  await one.load(true)
  expect([one.output('normal'), one.values.tempSetting, one.overtaken.value]).toEqual([[], '25', true])
  one.set('tempSetting', '21')
  one.set('runMode', '3')
  now.runMode = '7'
  await one.load(true)
  expect(names(one.output('normal')), 'a mode of their own goes with it').toBe('runMode=3 tempSetting=21')
})

test('what a unit was told and has not done can be told again, also while it is off', async () => {
  const off = offered.map((item) => (item.name === 'onOff' ? { ...item, value: '0' } : item))
  const own = { ...spec, load: async () => off }
  const one = useCommandEditor(own, { scene: 'single', units: [{ nid: '1', controllable: true }] })
  await one.load()
  one.repeat([
    { name: 'tempSetting', value: '22' },
    { name: 'lockLine', value: '1' },
  ])
  one.set('runMode', '2')
  expect(names(one.output('normal'))).toBe('tempSetting=22')
  one.set('onOff', '1')
  one.set('onOff', '0')
  expect(names(one.output('normal'))).toBe('tempSetting=22')
})

test('a lock that is turned on for one unit keeps it as it is, as far as there is such a lock', async () => {
  const lockConfig = '[{"name":"isLock","lockSetMapping":{"1":"2","2":"3"}}]'
  const locks = (runMode: string) => async () => [
    { name: 'runMode', value: runMode, lockConfig },
    { name: 'isLock', value: '0', propertyEnums: values('0', '1', '2') },
  ]
  for (const [runMode, lock] of [
    ['3', '2'],
    ['7', '1'],
  ] as const) {
    const one = useCommandEditor({ ...spec, load: locks(runMode) }, { scene: 'single', units: [{ nid: '1' }] })
    await one.load()
    expect(one.usualOf('isLock')).toBe(lock)
  }
})

test('of two answers about a unit the one that was asked for last counts', async () => {
  const answers: ((items: ActionItem[]) => void)[] = []
  const load = () => new Promise<ActionItem[]>((resolve) => answers.push(resolve))
  const one = useCommandEditor({ ...spec, load }, { scene: 'single', units: [{ nid: '1' }] })
  const both = [one.load(), one.load(true)]
  answers[1]!([{ name: 'onOff', value: '0' }])
  answers[0]!([{ name: 'onOff', value: '1' }])
  await Promise.all(both)
  expect(one.values.onOff).toBe('0')
})

test('a figure whose range hangs on a mode takes what the offered modes take while none is set', async () => {
  const limits = [
    { masterValue: '2', limit: { min: 5, max: 20 } },
    { masterValue: '4', limit: { min: 30, max: 65 } },
  ]
  const load = async () => [
    { name: 'runMode', propertyEnums: values('4') },
    { name: 'tempSetting', relateCtrl: [{ fromCtrlName: 'runMode', value: limits }] },
  ]
  const water = useCommandEditor({ ...spec, load }, { scene: 'schedule', units: [] })
  await water.load()
  water.fill([])
  expect(water.rangeOf('tempSetting')).toMatchObject({ min: 30, max: 65 })
})

test('a unit that cannot be controlled is never commanded', async () => {
  const one = await editor({ scene: 'single', units: [{ nid: '1', controllable: false }] })
  one.set('onOff', '0')
  expect(one.output('normal')).toEqual([])
})

test('a lock that the user may not change still holds, and is never sent', async () => {
  const locked = offered.map((item) => ({
    ...item,
    ...(item.name === 'isLock' && { value: '1' }),
    ...(item.name === 'runMode' && { lockConfig: '[{"name":"isLock","lockSetMapping":{"1":"2"}}]' }),
  }))
  const { isLock, lockLimit, ...others } = spec.commands
  const locks = { isLock: { ...isLock!, needs: 'setLocks' }, lockLimit: { ...lockLimit!, needs: 'setLocks' } } as const
  const own = { ...spec, load: async () => locked, commands: { ...others, ...locks } }
  const one = useCommandEditor(own, { scene: 'single', units: [{ nid: '1', controllable: true }] })
  await one.load()
  expect([one.forced('runMode'), one.sections.value.lock, one.output('lock')]).toEqual(['2', [], []])
})

test('a stored command waits for the units that know it, and goes with them', async () => {
  const units = ref<Unit[]>([])
  const many = await editor({ scene: 'quick', units })
  many.fill([{ name: 'fan7SpeedSetting', value: '2' }])
  units.value = []
  await nextTick()
  units.value = [{ vrfIndoorTypeName: 'Duct' }]
  await nextTick()
  expect(names(many.output('normal'))).toBe('fan7SpeedSetting=2')
  units.value = [{ vrfIndoorTypeName: 'Wall' }]
  await nextTick()
  expect([many.output('normal'), many.values.fan7SpeedSetting]).toEqual([[], '1'])
})

test('many units are offered what they take', async () => {
  const listed = values('1', '2', '5')
  const own = {
    ...spec,
    load: async () => [...offered, { name: 'delay', propertyEnums: listed }],
    commands: { ...spec.commands, delay: { ...options, usual: '0' } },
  }
  const many = useCommandEditor(own, { scene: 'batch', units: [], range: { min: 16, max: 30 } })
  await many.load()
  many.setOn('delay', true)
  expect([many.values.delay, many.rangeOf('delay').min, many.rangeOf('delay').max]).toEqual(['1', 1, 5])
  many.set('tempSetting', '25')
  many.set('runMode', '3')
  expect(many.rangeOf('tempSetting').max, 'nor can they be set to more than the mode allows').toBe(28)
  expect(many.values.tempSetting).toBe('25')
  const mixed = useCommandEditor({ ...spec, modes: () => ['2', '3'] }, { scene: 'batch', units: [] })
  await mixed.load()
  expect(mixed.rangeOf('tempSetting'), 'a temperature alone fits the modes in which they are').toMatchObject({
    min: 17,
    max: 26,
  })
})

test('many units are told what somebody takes into the command, and nothing else', async () => {
  const many = await editor({ scene: 'batch', units: [{ vrfIndoorTypeName: 'Duct' }], range: { min: 20, max: 24 } })
  expect([many.output('normal'), many.output('lock')]).toEqual([[], []])
  expect(many.rangeOf('tempSetting')).toMatchObject({ min: 20, max: 24 })
  many.setOn('tempSetting', true)
  many.setOn('onOff', true)
  expect(names(many.output('normal'))).toBe('onOff=1 tempSetting=22')
  many.setOn('onOff', false)
  many.setOn('isLock', true)
  expect(names([...many.output('normal'), ...many.output('lock')])).toBe('tempSetting=22 isLock=1 lockLimit=26')
  many.sending(many.output('normal'))()
  expect([many.changed.value.normal, names(many.output('normal'))], 'it can be sent once more').toEqual([
    false,
    'tempSetting=22',
  ])
})

test('what many units were told stays in their command, also when somebody has set something else in between', async () => {
  const now = ref<Record<string, string>>({ runMode: '2' })
  const many = useCommandEditor({ ...spec, common: () => now.value }, { scene: 'batch', units: [] })
  await many.load()
  many.set('runMode', '3')
  many.sending(many.output('normal'))()
  now.value = { runMode: '3' }
  many.set('runMode', '2')
  many.set('runMode', '3')
  many.set('onOff', '1')
  expect(names(many.output('normal'))).toBe('onOff=1 runMode=3')
})

test('what is set back while many units are being told otherwise is sent to them again', async () => {
  const many = useCommandEditor({ ...spec, common: () => ({ runMode: '2' }) }, { scene: 'batch', units: [] })
  await many.load()
  many.set('runMode', '3')
  const done = many.sending(many.output('normal'))
  many.set('runMode', '2')
  done()
  expect([many.changed.value.normal, names(many.output('normal'))]).toEqual([true, 'runMode=2'])
})

test('a stored command begins complete; a stored list leaves the rest alone', async () => {
  const stored = await editor({ scene: 'quick', units: [{ vrfIndoorTypeName: 'Duct' }] })
  expect(names(stored.output('normal'))).toBe('onOff=1 runMode=2 tempSetting=26 fan7SpeedSetting=1')
  stored.fill([
    { name: 'runMode', value: '3' },
    { name: 'tempSetting', value: '27' },
  ])
  stored.set('runMode', '2')
  stored.set('runMode', '3')
  expect(names(stored.output('normal'))).toBe('runMode=3 tempSetting=27')
  stored.fill([])
  expect(stored.output('normal')).toEqual([])
})

test.each([
  ['its usual value', '0', undefined],
  ['the value that the cloud lists', LISTED, '0'],
  ['the first value, as the cloud lists none', LISTED, undefined],
])('a schedule stores no "off", and begins without a command for which that is %s', async (_, usual, value) => {
  const own: CommandSpec<Unit> = {
    ...spec,
    load: async () => [{ name: 'sleep', value, propertyEnums: values('0', '1') }],
    commands: { sleep: { ...options, usual } },
  }
  const stored = useCommandEditor(own, { scene: 'schedule', units: [] })
  await stored.load()
  expect([stored.values.sleep, stored.output('normal')]).toEqual([UNSET, []])
  stored.setOn('sleep', true)
  expect(names(stored.output('normal'))).toBe('sleep=1')
})

test('what none of many units can do now is not offered to them', async () => {
  const units = ref<Unit[]>([{ vrfIndoorTypeName: 'Fan' }])
  const barred = (_: Values, __: Scene, all: readonly Unit[]) =>
    all.every(({ vrfIndoorTypeName }) => vrfIndoorTypeName === 'Fan') ? ['tempSetting'] : []
  const many = useCommandEditor({ ...spec, barred }, { scene: 'batch', units })
  await many.load()
  many.setOn('tempSetting', true)
  expect(many.output('normal')).toEqual([])
  units.value = [...units.value, { vrfIndoorTypeName: 'Duct' }]
  many.setOn('tempSetting', true)
  expect(names(many.output('normal'))).toBe('tempSetting=26')
})
