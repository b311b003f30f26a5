import type en from './en.json'

/** Every text that the app has. */
export type TextKey = keyof typeof en
