import { computed, reactive, ref, watch } from 'vue'
import type { ControlItem } from '@/api/calls/control'
import { api } from '@/api/client'
import { useLoad } from '@/api/load'
import { failedCommand } from '@/features/control/again'
import { isUnderWay, sendAndFollow } from '@/features/control/follow'
import { askBeforeLeaving } from '@/features/control/leaving'
import { unitSettled } from '@/store/units'
import { paramOf } from '@/features/plant/params'
import { t } from '@/locale'
import { session } from '@/store/session'

/** The control mode in which a chiller obeys the cloud. */
export const OURS = '4'
const SPECIAL = ['i_start', 'i_stop', 'w_reset', 'control_mode']
/** the `masterSalveCode` of a chiller that leads others */
const MASTER = '1'
/** running states: off, and stopped by something that must be dealt with first */
const OFF = ['0', '8']
const BARRED = ['4', '9']
/** Chillers end a command with one of many words. All but these say that it was carried out. */
const KNOWN = ['WAITING', 'PROCESSING', 'FAIL', 'PARTIAL_FAIL']

export type Told = 'power' | 'mode' | 'reset' | 'values'
/** the last command to each chiller, also from a page that has been left since */
const lastTold = reactive(new Map<string, Told>())

/** Commands one chiller. Values that were changed are kept here until they are sent. */
export function useChiller(nid: string) {
  /** what the cloud sends in place of the gateway's command password, which it never tells */
  let password = ''
  let passwordId = ''

  async function readPassword(gatewaySn = '') {
    const { data } = await api.postQueryControlCommandPwd({ gatewaySn })
    password = data?.password ?? ''
    passwordId = data?.id ?? ''
  }
  /** the names of the chillers to which a master passes on its commands */
  async function readFollowers(role?: string): Promise<string[]> {
    if (role !== MASTER) return []
    const { data = [] } = await api.getAllSysDevicesById({ projectId: session.project.value?.id ?? '' })
    const system = data.find(({ waterDeviceCardDTOS }) => waterDeviceCardDTOS?.some((one) => one.nid === nid))
    return system?.waterDeviceCardDTOS.flatMap((one) => (one.nid === nid ? [] : one.name)) ?? []
  }
  async function readMachine() {
    const { data } = await api.getDeviceDetailByNid({ deviceNid: nid })
    const [followers] = await Promise.all([readFollowers(data?.masterSalveCode), readPassword(data?.gatewaySn)])
    return data && { ...data, followers }
  }
  const askActions = async () => (await api.postChillerControlActionList({ nid })).data ?? []
  const {
    data,
    busy: loading,
    failed,
    run: load,
  } = useLoad(async () => {
    const [machine, actions] = await Promise.all([readMachine(), askActions()])
    return { data: { machine, actions } }
  })
  const machine = computed(() => data.value?.machine)
  const actions = computed(() => data.value?.actions ?? [])
  unitSettled.on((unit) => unit.nid === nid && void load())

  const action = (name: string) => actions.value.find((one) => one.name === name)
  const running = computed(() => paramOf(machine.value?.cardParamsUp, 'running_status')?.value || '2')
  const isOn = computed(() => !OFF.includes(running.value))
  const mode = computed(() => String(action('control_mode')?.value ?? ''))
  const obeys = computed(() => mode.value === OURS)

  const changed = ref<Record<string, number>>({})
  function set(name: string, value: number) {
    if (value === Number(action(name)?.value)) delete changed.value[name]
    else changed.value[name] = value
  }
  askBeforeLeaving(() => !isUnderWay(nid) && Object.keys(changed.value).length > 0)
  /** values that it was told before and has not taken: they only have to be sent */
  let again = failedCommand.take() ?? []
  watch(actions, () => {
    for (const { name, value } of again) if (action(name) && !SPECIAL.includes(name)) set(name, Number(value))
    again = []
    // it may have got them though no answer said so
    Object.entries(changed.value).forEach(([name, value]) => set(name, value))
  })
  /** The chiller has these values now. */
  function taken(items: readonly ControlItem[]) {
    const now = new Map(items.map(({ name, value }) => [name, value]))
    if (data.value)
      data.value = {
        ...data.value,
        actions: actions.value.map((one) => ({ ...one, value: now.get(one.name) ?? one.value })),
      }
  }
  const values = computed(() =>
    actions.value
      .filter(({ name }) => !SPECIAL.includes(name))
      .map((item) => ({ item, target: changed.value[item.name] ?? item.value, changed: item.name in changed.value })),
  )

  /** The items of a command. Compose them before the user is asked to confirm, and send just these. */
  function controls(told: Told): ControlItem[] {
    if (told === 'power') return [{ name: isOn.value ? 'i_stop' : 'i_start', value: '1' }]
    if (told === 'mode') return [{ name: 'control_mode', value: OURS }]
    if (told === 'reset') return [{ name: 'w_reset', value: '1' }]
    return values.value.flatMap((one) => (one.changed ? { name: one.item.name, value: one.target! } : []))
  }

  /** Sends a command, follows it to its end, and gives what became of it in a sentence; nothing when it was refused. */
  async function command(told: Told, items: ControlItem[]): Promise<string | undefined> {
    let reason: string | undefined
    let sentence: string | undefined
    await sendAndFollow({
      key: nid,
      async send() {
        lastTold.set(nid, told)
        // the password may have been changed since the page was opened
        await readPassword(machine.value?.gatewaySn)
        const { success } = await api.postChillerControl({
          controls: items,
          nid,
          projectId: session.project.value?.id ?? '',
          _password: password,
        })
        return success ? nid : undefined
      },
      pause: 3000,
      async read(_, options) {
        const { data } = await api.queryDeviceCommandResultV2({ deviceNid: nid }, options)
        reason = data?.reason
        return data?.status && !KNOWN.includes(data.status) ? { ...data, status: 'SUCCESS' } : data
      },
      tell(outcome) {
        if (outcome === 'done') {
          sentence = t('page.device.instructSuccess2')
          taken(items)
        } else if (outcome === 'lost') sentence = t('page.device.instructLost')
        else if (outcome === 'offline') sentence = t('page.device.instructOffline')
        else sentence = [t('page.task.detail.runFail'), reason].filter(Boolean).join(': ')
      },
    })
    return sentence
  }

  /** Changes the command password of the chiller's gateway. */
  const setPassword = (text: string) =>
    api.postSetControlCommandPwd({
      gatewaySn: machine.value?.gatewaySn ?? '',
      password: text,
      id: passwordId,
      userId: session.user.value?.userId,
    })

  /** a command runs, or what it has changed is not known yet */
  const busy = computed(() => isUnderWay(nid) || loading.value || failed.value)

  return {
    machine,
    action,
    isOn,
    mode,
    obeys,
    /** something has stopped the chiller that a command cannot change */
    barred: computed(() => BARRED.includes(running.value)),
    values,
    set,
    busy,
    /** what the chiller is busy with */
    doing: computed(() => (busy.value ? lastTold.get(nid) : undefined)),
    loading,
    failed,
    load,
    controls,
    command,
    setPassword,
  }
}
