import { dict } from '@/api/dictionaries'

/** Every language under its own name, so that whoever cannot read the current one finds the way back. */
const OWN = [
  { value: 'cn', name: '简体中文' },
  { value: 'en', name: 'English' },
  { value: 'fr', name: 'Français' },
  { value: 'es', name: 'Español' },
  { value: 'zh-Hant', name: '繁體中文' },
]

export function languages(): readonly { value: string; name: string }[] {
  const told = dict('language').list()
  return told.length ? told.map(({ value, label }) => ({ value, name: label })) : OWN
}
