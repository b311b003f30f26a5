import { reactive } from 'vue'

/** What the shell says above all pages: one toast, one loading mark. `NoticeHost` draws them. */
export const notices = reactive({
  toast: undefined as undefined | { id: number; text: string },
  loading: [] as { id: number; text: string; mask: boolean }[],
  heard: '',
})

/** Tells whoever listens what others see beside the button that they have tapped. */
export const announce = (text: string) => void (notices.heard = text)

let nextId = 1
let timer: ReturnType<typeof setTimeout> | undefined

/** ms that a text takes to be read: a Chinese character says as much as three letters */
const readIn = (text: string) => (text.length + 2 * (text.match(/[\u3040-\uffff]/g)?.length ?? 0)) * 65

/** stands below whatever else is said, until it has been read */
let lasting = ''

/** One sentence for two seconds, or for as long as it takes to read; a new one takes the place of the old. */
export function toast(sentence: string, duration = 2000) {
  const text = [...new Set([sentence, lasting])].filter(Boolean).join('\n')
  // the same sentence again stays where it is instead of coming in anew
  if (notices.toast?.text !== text) notices.toast = { id: nextId++, text }
  clearTimeout(timer)
  timer = setTimeout(
    () => {
      notices.toast = undefined
      lasting = ''
    },
    Math.max(duration, readIn(text)),
  )
}
/** The same for what must not get lost when a page says "saved" right after it. */
export function lastingToast(sentence: string) {
  lasting = sentence
  toast(sentence)
}

let lastOnce: string | undefined

/** A toast for messages that many calls raise at the same moment: shown once in two seconds. */
export function toastOnce(text: string) {
  if (lastOnce === text) return
  lastOnce = text
  toast(text)
  setTimeout(() => (lastOnce = undefined), 2000)
}

/** Shows a spinner until the function that it gives back is called. With `mask` nothing can be tapped meanwhile. */
export function loading(text = '', mask = true): () => void {
  const entry = { id: nextId++, text, mask }
  notices.loading.push(entry)
  return () => {
    const at = notices.loading.findIndex((one) => one.id === entry.id)
    if (at >= 0) notices.loading.splice(at, 1)
  }
}
