import dayjs from 'dayjs'
import type { Enterprise, ResponseDetail, ResponseTask } from '@/api/calls/powerPlant'
import type { Fact, Standing } from '@/components/recordCard'
import { t, type TextKey } from '@/locale'
import { dialogs } from '@/shell/dialogs'
import { open } from '@/shell/stack'
import { session } from '@/store/session'
import { decimal } from '@/utils/figures'
import { zoned } from '@/utils/time'

/** The power plant knows a project by its code. */
export const projectCode = () => session.project.value?.code ?? ''

/** The states of tasks, in the order of the cloud's codes. `filter` is the name of a state in the filter. */
export const taskStates: readonly (Standing & { filter: TextKey })[] = [
  {
    text: 'page.response.task.execution.pending',
    filter: 'page.virtualFactory.executed.responded',
    look: 'wait',
    glyph: 'ti-message-circle-question',
  },
  {
    text: 'page.response.task.execution',
    filter: 'page.virtualFactory.executed',
    look: 'wait',
    glyph: 'ti-clock',
  },
  { text: 'page.response.task.rejected', filter: 'page.virtualFactory.Rejected', look: 'rest', glyph: 'ti-circle-x' },
  { text: 'page.response.task.now', filter: 'page.virtualFactory.execution', look: 'ok', glyph: 'ti-bolt' },
  { text: 'page.response.task.ended', filter: 'page.virtualFactory.Ended', look: 'rest', glyph: 'ti-circle-check' },
  { text: 'page.response.task.execution.cancel', filter: 'powerPlant.cancelled', look: 'rest', glyph: 'ti-ban' },
]

export const timeText = (time: string | undefined, form: string) => (time ? dayjs(time).format(form) : '')
/** A line can break after the comma. */
export const accountsText = (accounts: readonly string[]) => accounts.join(',\u200b')
/** A label without the colon at its end. */
export const bare = (key: TextKey) => t(key).replace(/\s*[:：]$/, '')

export const taskRows = ({ consNoList, createTime, activeStartTime, activeEndTime }: ResponseTask): Fact[] => [
  { label: t('page.virtualFactory.Consumer'), value: accountsText(consNoList) },
  { label: bare('page.virtualFactory.Release'), value: zoned(createTime) },
  {
    label: bare('page.virtualFactory.responsetime'),
    value: zoned(`${timeText(activeStartTime, 'YYYY-MM-DD HH:mm')} ~ ${timeText(activeEndTime, 'HH:mm')}`),
  },
]

const TYPES: Readonly<Record<string, TextKey>> = { '01': 'powerPlant.type01', '02': 'powerPlant.type02' }

/** How much power was given, and which share that is of what was asked for: "12KW(30.00%)". */
export const achieved = ({ actualActiveCount: given, activeTarget: target }: Partial<ResponseDetail>) =>
  given && target ? `${decimal(given)}KW(${decimal((100 * given) / target, 2)}%)` : '-'

/** Everything that is known of one task; `detail` comes later than the task. */
export const detailRows = (task: ResponseTask, detail?: ResponseDetail): Fact[] => [
  { label: t('powerPlant.taskId'), value: task.assignmentId },
  ...taskRows(task),
  { label: t('powerPlant.type'), value: t(TYPES[task.responseType] ?? 'powerPlant.type03') },
  { label: bare('page.virtualFactory.level'), value: task.responseLevelName },
  ...(Number(detail?.status) === 4
    ? [
        {
          label: t('powerPlant.achieved'),
          value: achieved(detail!),
          help: () =>
            dialogs.alert({
              title: t('powerPlant.achievedTitle'),
              content: t('powerPlant.achievedBy'),
              confirmText: t('powerPlant.understood'),
            }),
        },
      ]
    : []),
]

/** How many per cent of its tasks an enterprise took part in. */
export function responseRate({ allTaskNum, projectTaskNum }: Partial<Enterprise> = {}, decimals = 0): string {
  if (!allTaskNum || !projectTaskNum) return '0'
  const rate = (100 * projectTaskNum) / allTaskNum
  return decimals ? decimal(rate, decimals) : String(Math.trunc(rate))
}

export const showTask = (task: ResponseTask) => open('pages/respons-task/taskDetail', { data: JSON.stringify(task) })
