/*
 * Serves the endpoints for controlling chillers from afar: applying for a project, listing what a
 * machine can be told, its password, sending a command and asking for the result. A command passes
 * `mayControl`, then the stricter `mayTell`, then the password, and only then becomes a task. The
 * checks rely on `refuse` ending the call, as nothing after it guards the next step.
 */
import type { ControlItem } from '../../src/api/calls/control'
import { OURS, type Machine } from '../building/chiller'
import { abilities, command, reasonOf, stepStatus, tasksOf, wrong } from '../building/commands'
import { unitFor } from '../building/find'
import { now } from '../core/clock'
import { refuse, say, serve, type Call } from '../core/serve'
import { managedOnly, manages, needsFor, siteByCode, sites } from '../projects'
import type { Site } from '../model/machines'
import { courseOf } from './course'
import { runningStatus } from './chillers'
import { machineFor } from './find'
import { knows, nidBehind, passwordOf, setPassword } from './gateways'

/** Managers apply for the control of a project's chillers; the maker allows it a minute later. */
const MINUTE = 60_000
/**
 * Keyed by the site object itself. Look it up in `sites` by its id before reading or writing here,
 * since another object for the same project would find nothing. An entry does not keep a removed
 * site alive.
 */
const applied = new WeakMap<Site, number>()
function authorised(site: Site): 1 | 2 | 3 {
  // 1 is not applied for, 2 waiting, 3 allowed. No timer runs: the answer is worked out when
  // asked, 2 after 59 999 ms and 3 from 60 000 on.
  const at = applied.get(sites.get(site.id)!)
  return at === undefined ? 1 : now() - at < MINUTE ? 2 : 3
}
/** Who may control this chiller: managers once the project is authorised, others by their right. */
function mayControl(call: Call, machine: Machine) {
  // Only the number of abilities matters here, so the language is arbitrary.
  if (!abilities('en', machine.family, machine).length || machine.role === '2')
    refuse(say(call, 'This machine cannot be controlled', '该设备不支持远程控制'))
  const site = sites.get(machine.siteId)!
  if (!manages(call.person, site)) needsFor(call, [machine], 'controlChillers')
  else if (authorised(site) !== 3)
    refuse(say(call, 'This project is not authorised for control yet', '该项目尚未开通设备控制权限'), 403)
}

const words = ([en, cn]: readonly [string, string], call: Call) => ({ i18n: say(call, en, cn), cn })
/**
 * Starting and stopping need another right than the remaining settings, so `mayTell` sorts the
 * controls by this.
 */
const switches = ({ name }: ControlItem) => name === 'i_start' || name === 'i_stop'

/** The same rules by which the page enables its buttons. */
function mayTell(call: Call, machine: Machine, controls: readonly ControlItem[]) {
  mayControl(call, machine)
  const problem = wrong(controls, machine.family)
  if (problem) refuse(problem)
  // A command that both starts the chiller and sets a temperature needs both rights.
  if (controls.some(switches)) needsFor(call, [machine], 'switchChillers')
  if (!controls.every(switches)) needsFor(call, [machine], 'setChillers')
  // A command may bring `control_mode` along. If it sets `OURS`, its other controls are accepted
  // although the chiller is still in another mode. Without it, the chiller has to be in `OURS`
  // already.
  const modes = controls.filter(({ name }) => name === 'control_mode')
  if (modes.some(({ value }) => String(value) !== OURS))
    refuse(say(call, 'Other modes are set at the chiller', '其他控制模式请在机组现场设置'))
  if (!modes.length && machine.settings.control_mode !== OURS)
    refuse(say(call, 'The chiller is in another control mode', '机组当前控制模式不支持远程控制'))
  // Only starting and stopping are held back by a fault. Other controls still pass, but a list
  // that mixes them with a switch is refused as a whole.
  const state = courseOf(machine, now())(now())
  if (controls.some(switches) && state && runningStatus(state) === '4')
    refuse(say(call, 'The chiller was stopped by a fault. Reset its alarm first.', '机组故障停机，请先复位'))
}

/** The machine behind a gateway; only who may control it learns anything. */
function behind(call: Call, gatewaySn: unknown): Machine {
  const machine = machineFor(call, nidBehind(gatewaySn))
  mayControl(call, machine)
  return machine
}

serve({
  postChillerCheckControlAuth: ({ projectCode }, call) => authorised(siteByCode(call, projectCode)),
  postChillerSendControlAuth({ projectCode }, call) {
    const site = sites.get(siteByCode(call, projectCode).id)!
    managedOnly(call, site)
    // Applying again does not start the minute anew.
    if (!applied.has(site)) applied.set(site, now())
    return true
  },
  postChillerControlActionList({ nid }, call) {
    const machine = machineFor(call, nid)
    mayControl(call, machine)
    // The title is replaced by a pair: the caller's language and always the Chinese text.
    return abilities(call.language, machine.family, machine).map((one) => ({
      ...one,
      title: words(machine.family.abilities[one.name]!.title, call),
    }))
  },
  postQueryControlCommandPwd({ gatewaySn }, call) {
    const password = passwordOf(behind(call, gatewaySn))
    return { password: password?.standIn ?? '', id: password?.id ?? '' }
  },
  postSetControlCommandPwd({ gatewaySn, password }, call) {
    // Access is checked before the password's length, so whoever may not control the machine is
    // told only that.
    const machine = behind(call, gatewaySn)
    if (typeof password !== 'string' || password.length < 4 || password.length > 10)
      refuse(say(call, 'A password has 4 to 10 characters', '密码长度为4至10位'))
    setPassword(machine, password)
    return true
  },
  postChillerControl({ nid, projectId, controls, _password }, call) {
    const machine = machineFor(call, nid, projectId)
    mayTell(call, machine, controls)
    if (!knows(machine, String(_password ?? '')))
      refuse(say(call, 'The control password is wrong', '控制密码错误'), 403)
    // The command goes out as a task for this one unit. Its outcome is asked for below by the
    // device, not by this id.
    return command({ kind: 'one unit', units: [machine], controls }).id
  },
  queryDeviceCommandResultV2({ deviceNid }, call) {
    const unit = unitFor(call, deviceNid)
    for (const { steps } of tasksOf(unit.siteId)) {
      // Steps are matched by the unit object itself, not by its `nid`. The first task with a step
      // for the unit answers, so the order of `tasksOf` decides which command is reported.
      const step = steps.find((one) => one.unit === unit)
      if (step) return { status: stepStatus(step), reason: reasonOf(step, call.language) }
    }
    return refuse(say(call, 'This device was told nothing', '该设备没有控制记录'), 404)
  },
})
