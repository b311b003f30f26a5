import { computed, ref, shallowRef } from 'vue'
import type { ChillerAction, ChillerDetail } from '@/api/calls/chiller'
import type { ControlItem } from '@/api/calls/control'
import { api } from '@/api/client'
import { isUnderWay, sendAndFollow } from '@/features/control/follow'
import { unitChanged } from '@/features/devices/handover'
import { paramOf } from '@/features/plant/params'
import { t } from '@/locale'
import { session } from '@/store/session'

/** The control mode in which a chiller obeys the cloud. */
export const OURS = '4'
const SPECIAL = ['i_start', 'i_stop', 'w_reset', 'control_mode']
/** running states: off, and stopped by something that must be dealt with first */
const OFF = ['0', '8']
const BARRED = ['4', '9']

export type Told = 'power' | 'mode' | 'reset' | 'values'

/** What somebody does with one chiller from afar. Targets are kept here until they are sent. */
export function useChiller(nid: string) {
  const machine = shallowRef<ChillerDetail>()
  const actions = shallowRef<readonly ChillerAction[]>([])
  /** stands for the command password of the gateway, which is never told */
  let password = ''
  let passwordId = ''

  const readActions = async () => (actions.value = (await api.postChillerControlActionList({ nid })).data ?? [])
  async function readPassword() {
    const { data } = await api.postQueryControlCommandPwd({ gatewaySn: machine.value?.gatewaySn ?? '' })
    password = data?.password ?? ''
    passwordId = data?.id ?? ''
  }
  async function readMachine() {
    const { data } = await api.getDeviceDetailByNid({ deviceNid: nid })
    if (data) machine.value = data
    await readPassword()
  }
  const load = () => Promise.all([readMachine(), readActions()])

  const action = (name: string) => actions.value.find((one) => one.name === name)
  const running = computed(() => paramOf(machine.value?.cardParamsUp, 'running_status')?.value || '2')
  const isOn = computed(() => !OFF.includes(running.value))
  const mode = computed(() => String(action('control_mode')?.value ?? ''))
  const obeys = computed(() => mode.value === OURS)

  const changed = ref<Record<string, number>>({})
  const values = computed(() =>
    actions.value
      .filter(({ name }) => !SPECIAL.includes(name))
      .map((item) => ({ item, target: changed.value[item.name] ?? item.value })),
  )

  /** What a command is made of. It is put together before it is asked back, so that just this is sent. */
  function controls(told: Told): ControlItem[] {
    if (told === 'power') return [{ name: isOn.value ? 'i_stop' : 'i_start', value: '1' }]
    if (told === 'mode') return [{ name: 'control_mode', value: OURS }]
    if (told === 'reset') return [{ name: 'w_reset', value: '1' }]
    return values.value.map(({ item, target }) => ({ name: item.name, value: target ?? '' }))
  }

  /** Sends a command, follows it to its end, and gives what became of it in a sentence; nothing when it was refused. */
  async function command(items: ControlItem[]): Promise<string | undefined> {
    let reason: string | undefined
    let sentence: string | undefined
    await sendAndFollow({
      key: nid,
      async send() {
        const { success } = await api.postChillerControl({
          controls: items,
          nid,
          projectId: session.project.value?.id ?? '',
          _password: password,
        })
        return success ? nid : undefined
      },
      pause: 3000,
      async read() {
        const { data } = await api.queryDeviceCommandResultV2({ deviceNid: nid })
        reason = data?.reason
        return data
      },
      tell(outcome) {
        if (outcome === 'done') {
          sentence = t('page.device.instructSuccess2')
          for (const { name } of items) delete changed.value[name] // the chiller has them now
        } else if (outcome === 'lost') sentence = t('page.device.instructLost')
        else if (outcome === 'offline') sentence = t('page.device.instructOffline')
        else sentence = [t('page.task.detail.runFail'), reason].filter(Boolean).join(': ')
      },
    })
    if (sentence) {
      unitChanged.emit({ nid })
      await load().catch(() => undefined)
    }
    return sentence
  }

  /** Changes the command password of the chiller's gateway. */
  async function setPassword(text: string) {
    await api.postSetControlCommandPwd({
      gatewaySn: machine.value?.gatewaySn ?? '',
      password: text,
      id: passwordId,
      userId: session.user.value?.userId,
    })
    await readPassword()
  }

  return {
    machine,
    actions,
    action,
    isOn,
    mode,
    obeys,
    /** something has stopped the chiller that a command cannot change */
    barred: computed(() => BARRED.includes(running.value)),
    values,
    set: (name: string, value: number) => (changed.value[name] = value),
    busy: computed(() => isUnderWay(nid)),
    load,
    readActions,
    controls,
    command,
    setPassword,
  }
}
