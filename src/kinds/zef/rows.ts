/*
 * Describes the commands of an indoor unit as rows of data: the section, the title, the form of
 * the control, the usual value, and functions that turn a stored value into a sign, a chip or a
 * text for the log. The helpers at the top build the functions that several rows share. A log
 * function gets the value together with its word and the commands beside it, so that related
 * commands need not be told twice. `modesLeft` translates the number of a lock into numbers of run
 * modes, and `logged` extends `rows` with what only the log needs.
 */
import type { IndoorUnitDetail } from '@/api/calls/devices'
import { dict } from '@/api/dictionaries'
import { chipIn, inWords, locked, named, nothing, offAndOn, signOf, speed, withSign } from '@/features/control/rows'
import { UNSET, type Chip, type Commands, type Given } from '@/features/control/spec'
import { t, type TextKey } from '@/locale'
import { decimal, degrees } from '@/utils/figures'

/** All commands of indoor units. */

/** Units whose lock modes are numbered like their run modes. */
const MODEL_IDS_LIKE_RUN_MODES: readonly string[] = ['zef-v8', 'zef-v8s', 'zef-v8-dx', 'zef-v8-duct', 'zef-v8-mini']
/**
 * Without a unit, or without its `modelId`, the empty string is looked up. It is not in the list,
 * so the answer is false and the other numbering applies.
 */
export const locksLikeModes = (unit?: Pick<IndoorUnitDetail, 'modelId'>) =>
  MODEL_IDS_LIKE_RUN_MODES.includes(unit?.modelId ?? '')

const modeSign = signOf('control-runMode')
/**
 * '7' borrows the sign of the run mode; the other values have signs of their own under
 * `hrv_runMode`.
 */
const airSign = (value: string) => (value === '7' ? modeSign(value) : signOf('control-hrv_runMode')(value))
/**
 * From the number of a lock to the run mode it leaves, for units outside the list above: lock '1'
 * leaves mode '2', lock '2' mode '3' and lock '3' mode '1'. '0' has no entry, so `modesLeft` gives
 * an empty list for it.
 */
const lockedMode: Readonly<Record<string, string>> = { 1: '2', 2: '3', 3: '1' }
/** The modes that a lock of the mode leaves to a unit, the one that it is for first. */
export function modesLeft(lock: string, unit?: Pick<IndoorUnitDetail, 'modelId'>): readonly string[] {
  // The same lock can mean different modes. Lock '2' on a 'zef-v8' stays mode '2' and gives ['2',
  // '1', '6']; on a unit outside the list it becomes mode '3' and gives ['3'].
  const mode = locksLikeModes(unit) ? lock : lockedMode[lock]
  // one that only cools may move and dry the air too
  return mode === '2' ? ['2', '1', '6'] : mode ? [mode] : []
}

/**
 * Also decides which modes get a chip at all: a value without an entry here, such as '4', has
 * none.
 */
const modeLooks: Readonly<Record<string, Chip['look']>> = { 1: 'wind', 2: 'cool', 3: 'heat', 6: 'dry', 7: 'auto' }
/**
 * Kept apart from `modeLooks` because the numbers differ: '2' heats here but cools there.
 */
const airLooks: Readonly<Record<string, Chip['look']>> = { 1: 'cool', 2: 'heat', 3: 'dry', 7: 'auto' }

/** What the log says of the value that something is locked to; nothing if the lock was taken off. */
const lockedTo = ({ value, word, title, unit }: Given) =>
  value === '0' ? '' : `${title} (${word || decimal(value) + unit})`
/** For a lock with a limit of its own the log only says that it was taken off: if it was set, the limit says so. */
const unlocked =
  (text: TextKey) =>
  ({ value }: Given) =>
    value === '0' ? t(text) : ''
/**
 * Tells a switch in one of two texts. Whatever is not '0' counts as on.
 */
const either =
  (off: TextKey, on: TextKey) =>
  ({ value }: Given) =>
    t(value === '0' ? off : on)
/** `lockOn` and `lockOff` end each other: the log leaves out the one that was taken off because the other was set. */
const unlessEnded = (by: string, log: (given: Given) => string) => (given: Given) =>
  given.value === '0' && given.beside[by] === '1' ? '' : log(given)
const after =
  (text: TextKey) =>
  ({ word }: Given) =>
    `${t(text)} ${word}`

/**
 * One table for both the options and the chip of `sterilizationSetting`, so that the two cannot
 * differ in their words.
 */
const sterilization = {
  0: 'page.control.sterilizationSetting.text0',
  1: 'page.control.sterilizationSetting.text1',
} as const

/** the air direction that keeps changing */
const SWINGS = '7'
/**
 * '3' is told as a direction with its number, '7' as swinging. The glyph is the same for each
 * value, so only the text tells them apart.
 */
const airDirection = (value: string) => ({
  text: value === SWINGS ? t('control.airSwings') : t('control.airDirection', { n: value }),
  glyph: 'icon-swingUpDown-7',
})

/**
 * These two name the value of `humanSensorSetting` that a row belongs to: '1' for the intervals
 * and the temperature difference, '2' for the delays.
 */
const whenAdjusting = { box: 'humanSensorSetting', while: ['1'] }
const whenSwitchingOff = { box: 'humanSensorSetting', while: ['2'] }
/**
 * Used for two commands and as the base of `delay`, which serves two more: a change here reaches
 * all four unless `delay` overrides it.
 */
const interval = {
  section: 'eco',
  title: 'page.command.eco_humanSensorNomanTime',
  tip: 'page.zef.control.humanSensorNomanTimeTip',
  look: 'options',
  usual: '0',
  columns: 3,
  inside: whenAdjusting,
  plain: true,
  sign: nothing,
  log: after('page.task.detail.humanSensorNomanTime'),
} as const
/**
 * Differs from `interval` in its texts and in the value of the box, '2' instead of '1'. The form,
 * the columns and the usual value stay the same.
 */
const delay = {
  ...interval,
  title: 'page.command.eco_nomanStopDelayTimeSetting',
  tip: 'page.zef.control.nomanStopDelayTimeSettingTip',
  inside: whenSwitchingOff,
  log: after('page.task.detail.nomanStopDelayTimeSetting'),
} as const

/**
 * `as const satisfies` checks the rows against `Commands` and still keeps their exact keys and
 * values in the type. Annotating the constant with `Commands` instead would widen them.
 */
export const rows = {
  onOff: {
    section: 'normal',
    title: 'page.zef.control.onOffTitle',
    look: 'power',
    usual: '1',
    sign: signOf('batch-onOff'),
    chip: nothing,
    log: inWords,
  },
  runMode: {
    section: 'normal',
    title: 'page.command.runModeTitle',
    look: 'options',
    usual: '2',
    sign: modeSign,
    // The look is tested first, so an unknown mode ends as undefined instead of a chip without a
    // look.
    chip: (value) =>
      modeLooks[value] && { text: dict('runMode').text(value), ...modeSign(value), look: modeLooks[value] },
    log: withSign(modeSign),
  },
  hrv_runMode: {
    section: 'normal',
    title: 'page.command.hrv_runModeTitle',
    look: 'options',
    usual: UNSET,
    sign: airSign,
    // The same test as for `runMode`, but against `airLooks`. For '7' the sign comes from the run
    // mode, by way of `airSign`.
    chip: (value) =>
      airLooks[value] && { text: dict('hrv_runMode').text(value), ...airSign(value), look: airLooks[value] },
    log: withSign(airSign),
  },
  tempSetting: {
    section: 'normal',
    title: 'page.shortcuts.makeTemp',
    look: 'figure',
    mode: 'runMode',
    unit: '℃',
    usual: '26',
    // `degrees` adds a decimal and the unit: '26' becomes '26.0℃', here as in the log.
    chip: (value) => ({ text: degrees(value), glyph: 'icon-wendu-xiao' }),
    log: ({ value }) => degrees(value),
  },
  dehumiditySetting: {
    section: 'normal',
    title: 'page.zef.control.dehumiditySetting',
    look: 'figure',
    unit: '%',
    usual: UNSET,
    chip: (value) => ({ text: `${value}%`, glyph: 'ti-droplet' }),
    log: named,
  },
  fan7SpeedSetting: {
    section: 'normal',
    title: 'page.schedule.instruct.windSpeedSetting',
    look: 'options',
    usual: '1',
    spare: '风',
    sign: speed.sign,
    // '1' to '7' have numbered texts and '8' is the automatic speed; others, such as '0', get no
    // chip. The pattern also backs the cast to `TextKey`: only `speed1` to `speed7` can be built
    // here.
    chip: (value) =>
      /^[1-8]$/.test(value)
        ? {
            text: t(value === '8' ? 'page.task.detail.speedAuto' : (`page.task.detail.speed${value}` as TextKey)),
            glyph: speed.glyph,
          }
        : undefined,
    log: speed.log,
  },
  swingUpDown: {
    section: 'normal',
    title: 'page.zef.control.swingUpDown',
    look: 'options',
    usual: '1',
    sign: signOf('control-swingUpDown'),
    chip: airDirection,
    // Directions '1' to '7' are told as in the chip. For another value, such as '0', only the word
    // that came with it is left, without a glyph.
    log: ({ value, word }) => (/^[1-7]$/.test(value) ? airDirection(value) : { text: word }),
  },
  sterilizationSetting: {
    section: 'normal',
    title: 'page.control.sterilizationSetting',
    ...offAndOn(sterilization),
    chip: chipIn(sterilization, 'ti-shield-check'),
    log: named,
  },

  lockOn: {
    section: 'lock',
    title: 'page.device.respOn',
    tip: 'page.zef.control.lockOnTip',
    look: 'lock',
    usual: UNSET,
    needs: 'lockPower',
    log: unlessEnded('lockOff', either('pages.reports.task-detail.utils.解除只响应开机', 'page.device.respOn')),
  },
  lockOff: {
    section: 'lock',
    title: 'page.device.respOff',
    tip: 'page.zef.control.lockOffTip',
    look: 'lock',
    usual: UNSET,
    needs: 'lockPower',
    log: unlessEnded('lockOn', either('page.task.detail.unLockOff', 'page.device.detail.onlyLockedOff')),
  },
  lockMode: {
    section: 'lock',
    title: 'page.device.detail.lockedMode',
    tip: 'page.zef.control.lockModeTip',
    look: 'lock',
    mode: 'runMode', // it begins with the mode that the unit has
    usual: UNSET,
    columns: 2,
    // A lock is shown by the sign of the first mode it leaves: lock '1' on a unit outside the list
    // gives the sign of mode '2'. This is why `modesLeft` must keep the mode that the lock is for
    // in front. If no mode is left, the empty string is asked for.
    sign: (value, unit) => modeSign(modesLeft(value, unit)[0] ?? ''),
    // The numbers of locks depend on the model, so a lock that was set is told by the word that
    // came with its value. Only '0' goes through `locked`.
    log: (given) => (given.value === '0' ? locked(given) : given.word),
  },
  isLockCoolingTempLower: {
    section: 'lock',
    title: 'page.command.isLockCoolingTempLowerTitle',
    tip: 'page.zef.control.isLockCoolingTempLowerTip',
    look: 'lock',
    usual: UNSET,
    log: unlocked('pages.fcu.task-detail.utils.解除温度下限锁定'),
  },
  lockCoolingTempLowerLimit: {
    section: 'lock',
    title: 'page.command.isLockCoolingTempLowerTitle',
    look: 'figure',
    unit: '℃',
    usual: '26',
    inside: { box: 'isLockCoolingTempLower', while: ['1'] },
    plain: true,
    reverse: true,
    log: lockedTo,
  },
  isLockHeatingTempUpper: {
    section: 'lock',
    title: 'page.command.isLockHeatingTempUpperTitle',
    tip: 'page.zef.control.isLockHeatingTempUpperTip',
    look: 'lock',
    usual: UNSET,
    log: unlocked('pages.fcu.task-detail.utils.解除温度上限锁定'),
  },
  lockHeatingTempUpperLimit: {
    section: 'lock',
    title: 'page.command.isLockHeatingTempUpperTitle',
    look: 'figure',
    unit: '℃',
    usual: '26',
    inside: { box: 'isLockHeatingTempUpper', while: ['1'] },
    plain: true,
    log: lockedTo,
  },
  lockFanSpeed: {
    section: 'lock',
    title: 'page.device.detail.lockedWindSpeed',
    tip: 'page.zef.control.lockFanSpeedTip',
    look: 'lock',
    usual: UNSET,
    needs: 'lockFan',
    // the speed may be told by `lockFan7Speed`
    log: (given) => (given.value === '0' ? locked(given) : 'lockFan7Speed' in given.beside ? '' : lockedTo(given)),
  },
  lockFan7Speed: {
    section: 'lock',
    title: 'page.device.detail.lockedWindSpeed',
    look: 'options',
    usual: '1',
    spare: '风',
    needs: 'lockFan',
    inside: { box: 'lockFanSpeed', while: ['1'] },
    plain: true,
    sign: speed.sign,
    log: lockedTo,
  },
  lockRemoteController: {
    section: 'lock',
    title: 'page.device.disableRemoteControl',
    tip: 'page.zef.control.lockRemoteControllerTip',
    look: 'lock',
    usual: UNSET,
    log: locked,
  },
  lockLineController: {
    section: 'lock',
    title: 'page.device.disableLineControl',
    tip: 'page.zef.control.lockLineControllerTip',
    look: 'lock',
    usual: UNSET,
    log: locked,
  },
  hrv_lockMode: {
    section: 'lock',
    title: 'page.command.lock_hrvModeTitle',
    look: 'lock',
    usual: UNSET,
    sign: airSign,
    // As for `lockMode`, the word alone tells which mode is locked, and '0' goes through `locked`.
    log: (given) => (given.value === '0' ? locked(given) : given.word),
  },

  isEconomicRunning: {
    section: 'eco',
    title: 'page.command.eco_isEconomicRunningTitle',
    ...offAndOn({ 0: 'page.task.detail.ecoClose', 1: 'page.task.detail.ecoOpen' }),
    log: either('page.task.detail.ecoClose', 'page.task.detail.ecoOpen'),
  },
  // sent in this order: how the sensor adjusts before it is set to do so, when it switches off after it
  humanSensorNomanTime: interval,
  humanSensorNomanTimeNormal: interval,
  humanSensorDiffTemp: {
    section: 'eco',
    title: 'page.command.eco_humanSensorDiffTemp',
    tip: 'page.zef.control.humanSensorDiffTempTip',
    look: 'figure',
    unit: '℃',
    usual: '0',
    inside: whenAdjusting,
    plain: true,
    log: inWords,
  },
  humanSensorSetting: {
    section: 'eco',
    title: 'page.command.eco_humanSensorSetting',
    tip: 'page.zef.control.humanSensorSettingTip',
    look: 'options',
    usual: UNSET,
    columns: 2,
    sign: nothing,
    log: either('page.task.detail.humanSensorClose', 'page.task.detail.humanSensorOpen'),
  },
  nomanStopDelayTimeSetting: delay,
  nomanStopDelayTimeSettingNormal: delay,
} as const satisfies Commands<IndoorUnitDetail>

/** The commands that the log knows: some units also swing sideways, which no page of the app sets. */
export const logged = {
  ...rows,
  swingLeftRight: {
    section: 'normal',
    // The log needs no title, look or usual value, so this row has only its section and this
    // function. The glyph does not depend on the direction; the word has to tell it.
    log: ({ word }: Given) => ({ text: word, glyph: 'icon-swingLeftRight-14' }),
  },
} as const
