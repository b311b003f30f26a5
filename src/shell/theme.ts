import { ref } from 'vue'
import { isDomestic } from '@/config/build'
import themes from '@/config/themes.json'
import { stored } from './storage'

export type ThemeName = 'light' | 'dark'
export type Token = keyof typeof themes.dark

const chosen = stored<ThemeName>('theme')
const current = ref<ThemeName>('light')

export const theme = () => current.value

/** The value of a token in the current theme, for scripts; styles write `var(--token)`. */
export const colour = (token: Token): string => (themes[current.value] as Partial<Record<Token, string>>)[token] ?? ''

export function setTheme(name: ThemeName) {
  current.value = name
  chosen.set(name)
  document.documentElement.dataset.theme = name
  document.querySelector('meta[name=theme-color]')?.setAttribute('content', colour('newTheme_pageBg1'))
}

const declarations = (table: Record<string, string>) =>
  Object.entries(table)
    .filter(([, value]) => !value.startsWith('/'))
    .map(([token, value]) => `--${token}:${value}`)
    .join(';')

/** Makes every colour of both themes a CSS variable and takes up the stored theme. */
export function startTheme() {
  const style = document.createElement('style')
  style.textContent =
    `:root{color-scheme:light;${declarations(themes.light)}}` +
    `:root[data-theme=dark]{color-scheme:dark;${declarations(themes.dark)}}`
  document.head.prepend(style)
  const phone = matchMedia('(prefers-color-scheme: dark)')
  // overseas nobody can choose a theme: a stored dark one came from the phone and counts only while that is dark
  setTheme(chosen.get() === 'dark' && (isDomestic || phone.matches) ? 'dark' : 'light')
  phone.addEventListener('change', (e) => setTheme(e.matches ? 'dark' : 'light'))
}
