/*
 * Keeps for each person and project which levels of heat pump faults to tell of and how often, and
 * hands out the faults that are due. The handlers share the record from `noticesFor`, which makes
 * it with defaults on first use, and they change it in place.
 */
import type { FaultNotices } from '../../src/api/calls/faults'
import { current } from '../building/faults'
import { orderFor } from '../building/repairs'
import { now } from '../core/clock'
import { keptIn } from '../core/keep'
import { refuse, say, serve, type Call } from '../core/serve'
import type { Person } from '../people'
import { buildingFor, siteByCode } from '../projects'
import { rowOf, SORT } from './heatPumps'

/** Of which faults of heat pumps somebody wants to be told, and when they last were (`told`, by the fault's id). */
interface Notices extends FaultNotices {
  told: Map<string, number>
}
const kept = new WeakMap<Person, Map<string, Notices>>()

function noticesFor(call: Call, code: unknown): Notices {
  const { code: projectCode } = siteByCode(call, code)
  const mine = keptIn(kept, call.person, () => new Map<string, Notices>())
  const known = mine.get(projectCode)
  if (known) return known
  // Levels 1 and 2 start switched on, at 120 and 480 minutes; levels 3 and 4 start off.
  const made: Notices = {
    projectCode,
    status: true,
    faultList: [120, 480, 1440, 1440].map((notifyFreq, i) => ({
      projectCode,
      faultLevel: i + 1,
      status: i < 2,
      notifyFreq,
    })),
    told: new Map(),
  }
  mine.set(projectCode, made)
  return made
}

serve({
  getFaultNotifyDetail({ projectCode }, call) {
    const { told: _, ...settings } = noticesFor(call, projectCode)
    return settings
  },
  postFaultNotifyOnOff({ projectCode, status }, call) {
    noticesFor(call, projectCode).status = !!status
    return true
  },
  postEditNotifyFreq({ projectCode, faultLevel, status, notifyFreq }, call) {
    const level = noticesFor(call, projectCode).faultList.find((one) => one.faultLevel === faultLevel)
    // Minutes, both ends included. The negated test also refuses NaN and a missing value.
    if (!level || !(notifyFreq >= 60 && notifyFreq <= 2880))
      return refuse(say(call, 'Choose a time from 1 to 48 hours', '请选择1至48小时'))
    Object.assign(level, { status: !!status, notifyFreq })
    return true
  },
  getAppFaultNotify({ projectCode }, call) {
    const { status, faultList, told } = noticesFor(call, projectCode)
    const building = buildingFor(call, siteByCode(call, projectCode).id)
    const due = (status ? current(building, SORT, true) : []).filter(([, { id, level }]) => {
      const wish = faultList[Number(level) - 1]!
      // A fault never told of counts from 0, so it is due at once. At 120 minutes, one told of an
      // hour ago has 3,600,000 of 7,200,000 ms and waits.
      const since = now() - (told.get(id) ?? 0)
      return wish.status && since >= wish.notifyFreq * 60_000 && !orderFor(building, id)
    })
    // Asking counts as telling: a second call straight away leaves these faults out.
    for (const [, { id }] of due) told.set(id, now())
    return due.map(rowOf(call, building))
  },
})
