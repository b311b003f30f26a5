import { computed, inject, onScopeDispose, shallowReactive, watch } from 'vue'
import { t } from '@/locale'
import { sureToLeave } from './dialogs'
import { toast } from './notices'
import { isHeld, pageKey, type PageContext } from './page'
import { shell, top, back } from './stack'

/** What lies above a page and closes with the back key before the page does: sheets, dialogs, panels. */
interface Layer {
  /** the page that it belongs to; without one it lies above all pages */
  readonly page: PageContext | undefined
  /** nothing beneath it can be used meanwhile, not even by keyboard or screen reader */
  readonly covers?: boolean
  close(): void
}
export const layers = shallowReactive<Layer[]>([])

const inFront = ({ page }: Layer) => page?.onTop.value ?? true
export const covered = computed(() => layers.some((layer) => layer.covers && inFront(layer)))

/** Makes the back key close something that is open. */
export function useLayer(isOpen: () => boolean, close: () => void, covers = false) {
  const page = inject(pageKey, undefined)
  let layer: Layer | undefined
  const drop = () => {
    const at = layer ? layers.indexOf(layer) : -1
    if (at >= 0) layers.splice(at, 1)
    layer = undefined
  }
  watch(
    isOpen,
    (now) => {
      if (now && !layer) layers.push((layer = { page, covers, close }))
      if (!now) drop()
    },
    { immediate: true, flush: 'sync' },
  )
  onScopeDispose(drop)
}

const contexts = new Map<number, PageContext>()
export const knowPage = (id: number, context: PageContext) => {
  contexts.set(id, context)
  onScopeDispose(() => contexts.delete(id))
}

/** Whether the page in front, or all these, may be closed. Asks if that would lose what somebody has filled in. */
export async function mayLeave(pages = shell.stack.slice(-1)): Promise<boolean> {
  for (const fn of pages.flatMap(({ id }) => contexts.get(id)?.hooks.unsaved ?? [])) {
    const lost = (fn as () => boolean | string)()
    if (lost) return sureToLeave(lost === true ? undefined : lost)
  }
  return true
}

/** What the phone's back key and the arrow of a page do: close what is on top, unless the page wants to stay. */
export async function goBack(): Promise<void> {
  const page = top()
  const layer = layers.filter(inFront).at(-1)
  if (layer) return layer.close()
  if (!page) return
  const context = contexts.get(page.id)
  if (context && isHeld(context)) return toast(t('common.wait'))
  for (const fn of context?.hooks.back.toReversed() ?? []) if (await (fn as () => unknown)()) return
  if ((await mayLeave()) && top() === page) back()
}

/** How many steps the phone can go back inside the app. */
export const depth = () => shell.stack.length - 1 + layers.length
