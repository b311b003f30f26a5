import type { ControlItem } from '../../src/api/calls/control'
import { refuse, say, type Call } from '../core/serve'
import type { Site, Unit } from '../model/machines'
import { needsFor, siteOf, wholeOnly } from '../projects'
import { wrong } from './commands'

/** Groups belong to everybody in the project: who reaches only some of its devices does not change them. */
export function mayChangeAll(call: Call, right: 'changeGroups' | 'nameUnits', { id: siteId }: Site) {
  wholeOnly(call, siteOf(call, siteId))
  needsFor(call, [{ nid: '', siteId }], right)
}

/** The app hides what somebody may not do; here it is refused. */
export function mayCommand(call: Call, controls: readonly ControlItem[], units: readonly Unit[]) {
  for (const family of new Set(units.map((unit) => unit.family))) {
    if (!family.scenes.length) refuse(say(call, 'This machine is not controlled here', '该设备不支持此控制方式'))
    const problem = wrong(controls, family)
    if (problem) refuse(problem)
  }
  const tells = (what: RegExp) => controls.some(({ name }) => what.test(name))
  if (tells(/^lockO(n|ff)$/)) needsFor(call, units, 'lockPower')
  if (tells(/lock/i)) needsFor(call, units, 'setLocks')
  if (tells(/^lockFan/)) needsFor(call, units, 'lockFan')
}
