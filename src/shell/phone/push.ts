import { Capacitor, registerPlugin } from '@capacitor/core'

/**
 * What is used of the container's push plugin. `@capacitor/push-notifications` brings it when the app is packed for a
 * phone; a browser has none, and then nothing here happens.
 */
interface Push {
  requestPermissions(): Promise<{ receive: string }>
  register(): Promise<void>
  addListener<E extends keyof Heard>(event: E, fn: (about: Heard[E]) => void): Promise<unknown>
}
interface Message {
  title?: string
  body?: string
  data?: object
}
interface Heard {
  registration: { value: string }
  registrationError: { error: string }
  pushNotificationReceived: Message
  pushNotificationActionPerformed: { notification: Message }
}
const NAME = 'PushNotifications'
const push = registerPlugin<Push>(NAME)

/** The id of this phone at the push service; undefined where it has none, or the user wants no messages. */
export async function pushClientId(): Promise<string | undefined> {
  if (!Capacitor.isPluginAvailable(NAME)) return undefined
  if ((await push.requestPermissions()).receive !== 'granted') return undefined
  return new Promise((resolve, reject) => {
    void push.addListener('registration', ({ value }) => resolve(value))
    void push.addListener('registrationError', ({ error }) => reject(new Error(error)))
    push.register().catch(reject)
  })
}

/** Calls `tapped` for a tap on a push message. One that arrives while the app is open is shown as a local message. */
export async function onPushTap(tapped: (payload: object) => void, wanted: () => boolean) {
  if (!Capacitor.isPluginAvailable(NAME)) return
  const { LocalNotifications } = await import('@capacitor/local-notifications')
  const open = (payload?: object) => wanted() && payload && tapped(payload)
  await push.addListener('pushNotificationActionPerformed', ({ notification }) => open(notification.data))
  await LocalNotifications.addListener('localNotificationActionPerformed', ({ notification }) =>
    open(notification.extra as object),
  )
  let id = 0
  await push.addListener('pushNotificationReceived', ({ title = '', body = '', data }) => {
    if (wanted())
      void LocalNotifications.schedule({
        notifications: [{ id: ++id, title, body, extra: { ...data, isOnline: true } }],
      })
  })
}
