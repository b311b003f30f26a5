import { expect, test } from 'vitest'
import { nextTick, ref } from 'vue'
import type { ActionItem } from '@/api/calls/control'
import { useCommandEditor, type CommandSpec, type EditorOptions } from './editor'
import { holds } from './showRule'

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

const spec: CommandSpec<Unit> = {
  load: async () => offered,
  sectionOf: (name) => (/lock/i.test(name) ? 'lock' : 'normal'),
  boxes: {
    normal: [
      { name: 'runMode', title: 'common.back', look: 'options' },
      { name: 'tempSetting', title: 'common.back', look: 'figure' },
    ],
    lock: [
      { name: 'isLock', title: 'common.back', look: 'lock' },
      { name: 'lockLimit', title: 'common.back', look: 'figure', inside: { box: 'isLock', while: ['1'] } },
    ],
    eco: [],
  },
  defaults: { onOff: '1', runMode: '2', tempSetting: '26', fan7SpeedSetting: '1', isLock: 'unset', lockLimit: '26' },
  power: 'onOff',
  option: (_name, value, label) => ({ value, label }),
  barred: ({ runMode }) => (runMode === '1' ? ['tempSetting'] : runMode === '6' ? ['fan7SpeedSetting'] : []),
}

async function editor(options: EditorOptions<Unit>) {
  const made = useCommandEditor(spec, options)
  await made.load()
  return made
}
const names = (list: { name: string; value: unknown }[]) => list.map(({ name, value }) => `${name}=${value}`).join(' ')

test('one unit begins with its own values; what cannot apply is not sent', async () => {
  const one = await editor({ scene: 'single', units: [{ nid: '1', controllable: true }] })
  expect(names(one.output('normal'))).toBe('onOff=1 runMode=3 tempSetting=28')
  one.set('runMode', '2')
  expect(one.values.tempSetting).toBe('17') // the new mode does not reach 28
  one.set('runMode', '1')
  expect(names(one.output('normal'))).toBe('onOff=1 runMode=1')
  one.set('onOff', '0')
  one.set('runMode', '3')
  expect(names(one.output('normal'))).toBe('onOff=0')
  expect(names(one.output('lock'))).toBe('isLock=0')
  one.set('isLock', '1')
  expect(names(one.output('lock'))).toBe('lockLimit=20 isLock=1')
})

test('what was set in one section stays when another was sent and the unit is read again', async () => {
  const one = await editor({ scene: 'single', units: [{ nid: '1', controllable: true }] })
  one.set('runMode', '2')
  one.set('isLock', '1')
  one.changed.lock = false
  await one.load(true)
  expect([one.values.runMode, one.changed.normal, one.values.isLock]).toEqual(['2', true, '0'])
  await one.load()
  expect([one.values.runMode, one.changed.normal]).toEqual(['3', false])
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
  const own = { ...spec, load: async () => locked, may: (name: string) => !/lock/i.test(name) }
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

test('what many units begin with is something that they take', async () => {
  const listed = values('1', '2', '5')
  const own = {
    ...spec,
    load: async () => [...offered, { name: 'delay', propertyEnums: listed }],
    defaults: { ...spec.defaults, delay: '0' },
  }
  const many = useCommandEditor(own, { scene: 'batch', units: [], range: { min: 16, max: 30 } })
  await many.load()
  expect([many.values.delay, many.rangeOf('delay').min, many.rangeOf('delay').max]).toEqual(['1', 1, 5])
  many.set('tempSetting', '25')
  many.set('runMode', '3')
  expect(many.rangeOf('tempSetting').max, 'nor can they be set to more than the mode allows').toBe(28)
  expect(many.values.tempSetting).toBe('25')
})

test('many units begin with set values; a stored list leaves the rest alone', async () => {
  const many = await editor({ scene: 'batch', units: [{ vrfIndoorTypeName: 'Duct' }], range: { min: 20, max: 24 } })
  expect(names(many.output('normal'))).toBe('onOff=1 runMode=2 tempSetting=26 fan7SpeedSetting=1')
  expect(many.output('lock')).toEqual([])
  expect(many.rangeOf('tempSetting')).toMatchObject({ min: 20, max: 24 })
  many.setOn('tempSetting', false)
  many.setOn('tempSetting', true)
  expect(many.values.tempSetting).toBe('22')
  many.fill([{ name: 'runMode', value: '3' }])
  expect(names(many.output('normal'))).toBe('runMode=3')
  many.fill([])
  expect(many.output('normal')).toEqual([])
})

test.each([
  ['unit.type == "13"', true],
  ['not unit.type == 13 or unit.size >= 2.5', true],
  ['not (unit.type == "13") and unit.size > 1', false],
  ['contains(unit.modes, "2") and not contains(unit.modes, 9)', true],
  ['unit.missing.deeper == "x"', false],
  ['unit.constructor', false],
  ['alert("x")', false],
  ['unit.type ==', false],
  ['(unit.type == "13"', false],
])('the condition %s is read, not run', (rule, result) => {
  expect(holds(rule, { type: 13, size: 3, modes: ['1', '2'] })).toBe(result)
})
