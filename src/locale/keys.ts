/*
 * Lets the compiler reject a text key that the English pack lacks.
 */
import type en from './en.json'

export type TextKey = keyof typeof en
