import type { Paging, Time } from './envelope'

/** 1 running, 2 done in part, 3 done, 4 failed */
export type TaskStatus = 1 | 2 | 3 | 4

/** What every log tells of a task, also the one that heat pumps have for themselves. */
export interface LoggedTask {
  id: string
  status: TaskStatus
}

export interface TaskRow extends LoggedTask {
  /** in the project's time zone, as text */
  prjRunTime?: string
  /** the same in the lists of homes */
  runTime?: Time
  area?: string[]
  scheduleTask?: { scheduleName?: string }
  quickControl?: { name?: string }
  deviceType?: string
  /** 4: the schedule belongs to a controller in the building */
  origin?: number
  /** how many units were told, and what; not every cloud says so in a list */
  deviceNum?: number
  devicePropertyList?: TaskCommand[]
}

type Labels = Partial<Record<string, string>>

/** A command of a task, with the words that the cloud has for it. */
export interface TaskCommand {
  name: string
  value: string
  title?: Labels
  unit?: string
  propertyEnums?: { val: string; desc: Labels }[]
}

export interface TaskUnit {
  id: string
  devName: string
  deviceNid: string
  status: 'WAITING' | 'PROCESSING' | 'SUCCESS' | 'FAIL' | 'PARTIAL_FAIL'
  reason?: string
  deviceOssIcon?: { url?: string }
  /** the same of a heat pump */
  deviceIconUrl?: string
}

export interface TaskDetail {
  status: TaskStatus
  prjRunTime?: string
  deviceNum?: number
  successDeviceNum?: number
  scheduleTask?: { scheduleName?: string; startTime?: string; endTime?: string; prjScheduleTime?: string }
  quickControl?: { name?: string }
  deviceType?: string
  devicePropertyList?: TaskCommand[] | null
  actionGroupRecordList: { groupId: string; groupName: string; records: TaskUnit[] }[]
}

export interface TaskListAsk extends Paging {
  projectId: string
  type?: number
  startTime: string
  endTime: string
  status: number | ''
  orderBy: string
  orderDirection: string
}

export interface TaskCalls {
  getPageScheduleTask(ask: TaskListAsk): TaskRow[]
  /** the month of the first task, "YYYY-MM…" */
  getFirstTaskTime(ask: { projectId: string; type: number }): string | null
  getActionTaskDetail(ask: { taskId: string }): TaskDetail
  postIsT9Project(ask: { projectId: string }): boolean
}
