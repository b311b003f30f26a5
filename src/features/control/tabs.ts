import { computed, ref } from 'vue'
import { t } from '@/locale'
import type { CommandEditor } from './editor'
import type { Section } from './spec'

const NAMES = {
  normal: 'page.device.detail.commonControl',
  lock: 'page.device.detail.advanceControl',
  eco: 'page.device.detail.ecoControl',
} as const

/** The sections of commands as tabs: those with something in them. A chosen one that is gone gives way to the first. */
export function useTabs(editor: CommandEditor, sections: () => readonly Section[]) {
  const picked = ref<Section>('normal')
  const there = computed(() =>
    sections().filter(
      (one) => one === 'normal' || !editor.ready.value || editor.sections.value[one].some((box) => !box.inside),
    ),
  )
  const section = computed({
    get: () => (there.value.includes(picked.value) ? picked.value : 'normal'),
    set: (one) => void (picked.value = one),
  })
  const tabs = computed(() => there.value.map((val) => ({ val, name: t(NAMES[val]) })))
  /** what was set and not sent, by tab */
  const left = () =>
    there.value.length < 2
      ? ''
      : tabs.value
          .map(({ val, name }) => [name, editor.left(val).map((box) => t(box.title))] as const)
          .flatMap(([name, set]) => (set.length ? `${name}: ${set.join(t('page.device.detail.separator'))}` : []))
          .join('\n')
  return { tabs, section, left }
}
