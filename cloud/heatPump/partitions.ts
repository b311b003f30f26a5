/*
 * Serves the calls that show and change the partitions of heat pumps in a project. The tree is
 * read from the building and turned into nested records, with the units that lie in no partition
 * put in front. Adding, renaming and deleting first find the building or partition, then check the
 * right to change groups there, and only then touch anything. A call with an existing partition's
 * id goes through partitionFor, so groups of other machines stay out of reach.
 */
import type { GroupNode } from '../../src/api/calls/devices'
import type { HeatPumpPartition } from '../../src/api/calls/heatPump'
import { isNameAllowed } from '../../src/utils/names'
import { groupFor, nameIn } from '../building/find'
import { mayChangeAll } from '../building/rights'
import type { HeatPump } from '../building/heatPump'
import { buildingOf, partOf, tree } from '../building/units'
import type { Building, Group } from '../model/machines'
import { listIn, refuse, say, serve, type Call } from '../core/serve'
import { add, dissolve, move } from '../groups'
import { buildingFor, siteOf } from '../projects'
import { heatPumpFor } from './devices'
import { record } from './record'

/**
 * Compared with the level of the parent, not of the new partition: a parent on level 2 may still
 * get a child, one on level 3 may not.
 */
const DEEPEST = 3

/** Groups of heat pumps are called partitions; those of other machines are none. */
function partitionFor(call: Call, id: unknown, projectId?: unknown): [Group, Building] {
  const [group, building] = groupFor(call, id, projectId)
  if (group.family !== 'commercialHeatPump') refuse(say(call, 'There is no such partition', '分区不存在'), 404)
  return [group, building]
}

/**
 * The name so far is passed only on a rename, since a new partition has none.
 */
function nameOf(call: Call, text: unknown, old?: string): string {
  const name = nameIn(call, text)
  if (!isNameAllowed(name, old)) refuse(say(call, 'This name contains special characters', '名称包含特殊字符'))
  return name
}

serve({
  getHeatpumpGroupTree({ projectId }, call) {
    // The casts to HeatPump below rest on this narrowing to one family.
    const building = partOf(buildingFor(call, projectId), 'commercialHeatPump')
    const show = (unit: HeatPump) => record(unit, call.language)
    // Calls itself for the children, so the answer nests as deep as the tree does. The code is the
    // id once more, as text, and filters send it back in that form.
    const partition = (node: GroupNode): HeatPumpPartition => ({
      id: Number(node.id),
      parentId: Number(node.parentId),
      partitionName: node.name,
      partitionCode: String(node.id),
      levelRelation: node.level,
      projectId,
      deviceTotalNum: node.deviceTotal,
      masterOutdoorList: (node.groupDeviceDtoList ?? []).map(({ deviceNid }) =>
        show(building.units.get(deviceNid) as HeatPump),
      ),
      childPartitionList: (node.children ?? []).map(partition),
    })
    // Also catches a unit whose groupId names a group that this building does not hold, so that it
    // still shows up in the answer.
    const loose = [...building.units.values()].filter(({ groupId }) => !building.groups.has(groupId))
    // heatPumpsIn reads the id -1 in groupQries as "units without a partition", so the two have to
    // stay the same.
    const apart: HeatPumpPartition = {
      id: -1,
      partitionName: say(call, 'Ungrouped', '未分区'),
      levelRelation: 1,
      projectId,
      deviceTotalNum: loose.length,
      masterOutdoorList: loose.map((unit) => show(unit as HeatPump)),
      childPartitionList: [],
    }
    return [...(loose.length ? [apart] : []), ...tree(building, false).map(partition)]
  },
  addHeatpumpArea({ projectId, partitionName, parentId }, call) {
    const site = siteOf(call, projectId)
    mayChangeAll(call, 'changeGroups', site)
    const building = buildingOf(site)
    // Without a parent the level counts as 0, and the new partition goes to the top.
    const level = parentId ? partitionFor(call, parentId, projectId)[0].level : 0
    if (level >= DEEPEST) refuse(say(call, 'Partitions go down to three levels', '分区最多三级'))
    return add(call, building, parentId, nameOf(call, partitionName), undefined, 'commercialHeatPump').id
  },
  updateHeatpumpArea({ id, partitionName, projectId }, call) {
    const [group, { site }] = partitionFor(call, id, projectId)
    mayChangeAll(call, 'changeGroups', site)
    // The name is checked before it is assigned, so a refused one leaves the old name in place.
    group.name = nameOf(call, partitionName, group.name)
    return true
  },
  deleteHeatpumpArea({ partitionId }, call) {
    // The call names no project: the partition itself tells which building, and so which site, the
    // right is checked for.
    const [group, building] = partitionFor(call, partitionId)
    mayChangeAll(call, 'changeGroups', building.site)
    dissolve(building, group)
    return true
  },
  associatedExistedHeatpumpArea({ sysPartitionList, newPartitionCode }, call) {
    const [group, building] = partitionFor(call, newPartitionCode)
    // All units are looked up in the partition's own project before move starts. If one look-up
    // refuses, nothing has been moved yet.
    const units = listIn(call, sysPartitionList).map(({ nid }) => heatPumpFor(call, nid, building.site.id))
    return move(call, building, group.id, units)
  },
})
