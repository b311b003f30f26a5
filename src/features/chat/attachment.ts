import { onScopeDispose, reactive, ref } from 'vue'
import { upload } from '@/api/client'
import { session } from '@/store/session'

/** The path under which the cloud is asked to keep a file for the assistant. */
export const placeOf = (file: File) => `ai/nls/${session.user.value?.userId ?? ''}/${file.name}`

export interface Attachment {
  readonly name: string
  readonly file: File
  /** the id that the cloud gives it, once it is uploaded */
  id?: string
  failed?: boolean
}

/** The one file that goes along with every question until it is taken away. */
export function useAttachment() {
  const attached = ref<Attachment>()
  onScopeDispose(() => (attached.value = undefined))

  async function send(one: Attachment) {
    one.failed = false
    const form = new FormData()
    form.append('file', one.file)
    form.append('fileFullName', placeOf(one.file))
    try {
      one.id = (await upload<{ id?: string }>('/apps-cloud-manager/v1/aigc/files/upload', form)).data?.id
    } catch {
      // the user has been told
    }
    one.failed = !one.id
  }
  return {
    attached,
    attach(file: File) {
      const one = reactive<Attachment>({ name: file.name, file })
      attached.value = one
      void send(one)
    },
    again: () => attached.value && void send(attached.value),
    remove: () => (attached.value = undefined),
  }
}
