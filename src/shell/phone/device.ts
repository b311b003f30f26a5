import { Device } from '@capacitor/device'

/** What the app tells of the phone it runs on. */
export async function device(): Promise<{ id?: string; system?: string; version?: string; model?: string }> {
  try {
    const [{ identifier }, info] = await Promise.all([Device.getId(), Device.getInfo()])
    return { id: identifier, system: info.operatingSystem, version: info.osVersion, model: info.model }
  } catch {
    return {}
  }
}
