import type { GroupNode } from './devices'
import type { Paging, Time } from './envelope'
import type { ScheduleRecord } from './schedules'

/** The power plant knows a project by its code. */
interface ProjectAsk {
  projectCode: string
}
interface AccountAsk extends ProjectAsk {
  consNo: string
}
interface TaskAsk extends ProjectAsk {
  assignmentId: string
}

/** What a project is to the power plant. */
export interface Enterprise {
  companyName: string
  /** 0 and 1: it has not signed */
  signStatus: number
  /** 1: an agreement is in effect */
  agreementStatus: number
  responseDeviceNum: number
  deviceNum: number
  /** tasks that it received, and those of them to which it responded */
  allTaskNum: number
  projectTaskNum: number
  consNoList: string[]
}

/** An electricity account with how many of its devices take part. */
export interface ConsAccount {
  consNo: string
  signedDeviceNum: number
  deviceNum: number
}

/** A task of the power plant, as its card shows it. Times are those of the project: "YYYY-MM-DD HH:mm:ss". */
export interface ResponseTask {
  assignmentId: string
  /** 0 can still be rejected, 1 to come, 2 rejected, 3 running, 4 over, 5 cancelled */
  responseStatus: number
  /** the schedule that carries it out; empty where the power plant does so itself */
  scheduleId: string
  name: string
  consNoList: string[]
  createTime: Time
  activeStartTime: Time
  activeEndTime: Time
  /** "01" peak shaving, "02" valley filling, "03" temperature control, which brings no subsidy */
  responseType: string
  responseLevelName: string
}

export interface ResponseDetail extends ResponseTask {
  /** as `responseStatus` */
  status: number
  /** 0: may not be rejected */
  responseLevel: number
  /** until when it can be rejected */
  confirmLimitTime: Time
  /** what time it is in the cloud, in ms since 1970: phones' clocks differ */
  now?: number
  /** kW: what was asked for, and what was given once it is over */
  activeTarget: number
  actualActiveCount?: number
}

export interface BonusRecord {
  releaseTime: Time
  consNo: string
  /** its form in words, or that the response missed its target */
  bonusType: string
  /** yuan */
  bonus: number
}

export interface AgreementRecord {
  /** 0 under review, 1 in effect, 2 terminated, 3 over */
  status: number
  name?: string
  consNoList: { consNo: string }[]
  signUpTime: Time
  endTime: Time
  /** address of the document */
  signUpFile: string
}

/** The running task as the home page tells it. */
export interface CurrentTask {
  assignmentId: string
  taskStartTime: Time
  taskEndTime: Time
  tips: string
  /** the project's feedback, which can be given once */
  feedback?: { id: string; comfortLevel: string; suggestion?: string }
}

export interface PolicyFile {
  code: string
  fileName: string
  fileUrl: string
}

export interface PowerPlantCalls {
  functionEnabled(ask: ProjectAsk): boolean
  getByProjectCode(ask: ProjectAsk): Enterprise
  /** the newest first; an empty status means all, days are "YYYY-MM-DD" and both included */
  pageTaskByProject(
    ask: ProjectAsk & Paging & { taskStatus?: number | string; activeStartTime?: string; activeEndTime?: string },
  ): ResponseTask[]
  projectTaskDetail(ask: TaskAsk): ResponseDetail
  getByEvtId(ask: { assignmentId: string }): ResponseDetail
  /** the commands to its devices, in the form of a schedule */
  saveZefLastgetById(ask: TaskAsk): ScheduleRecord
  reject(ask: TaskAsk & { rejectReason: string }): unknown

  bonusTotal(ask: ProjectAsk): { count: number; cash: number; prepaid: number; point: number }
  /** the newest first; an empty account means all */
  bonusDetail(ask: ProjectAsk & Paging & { consNo?: string; startTime?: string; endTime?: string }): BonusRecord[]
  getTaskBonus(ask: TaskAsk): BonusRecord[]
  contractPage(ask: ProjectAsk & Paging): AgreementRecord[]

  getProjectConsInfo(ask: ProjectAsk): ConsAccount[]
  listDevice(ask: AccountAsk): { nid: string; deviceName: string; selected: boolean }[]
  listDeviceGroup(ask: AccountAsk): { groups: GroupNode[]; selectedNids: string[] }
  /** how often the devices of an account can be changed in a year, and have been */
  modificationInfo(ask: AccountAsk): { max: number; used: number }
  /** all that take part from now on */
  updateContractedDevice(ask: AccountAsk & { nids: string[] }): unknown

  /** empty while no task runs */
  getCurrentTaskInfoUsingGET(ask: ProjectAsk): Partial<CurrentTask>
  /** the task in which a unit takes part now */
  getTaskInfoByNid(ask: { nid: string }): Pick<CurrentTask, 'assignmentId' | 'taskStartTime' | 'taskEndTime'> | null
  /** "1" cold to "7" hot */
  feedbackSubmit(ask: TaskAsk & { comfortLevel: string; suggestion?: string }): unknown

  getConfig(ask: ProjectAsk): { smsNotify: boolean; appNotify: boolean }
  /** one of the two */
  updateConfig(ask: ProjectAsk & { smsNotify?: boolean; appNotify?: boolean }): unknown
  /** those who manage the project; only they are told */
  listUser(ask: ProjectAsk): { userId: string; userName: string; phone: string; selected: boolean }[]
  /** all who are told of new tasks from now on */
  updateNotifyUser(ask: ProjectAsk & { userId: string[] }): unknown

  /** level 7: provinces */
  getAreaSelectByLevel(ask: { level: number }): { code: string; name: string; firstLetter: string }[]
  getByCode(ask: { areaCode: string }): { detailFiles: PolicyFile[] }
}
