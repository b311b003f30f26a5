/** Full path of Chromium or Chrome: the setting CHROMIUM, else PATH, else the usual places. */
export function findChromium(): string | undefined
