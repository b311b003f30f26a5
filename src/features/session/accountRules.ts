/**
 * Both patterns see trimmed text, so spaces around an account do no harm.
 */
export const isEmail = (text: string) => /^[a-zA-Z0-9._-]+@[a-zA-Z0-9.-]+\.[a-zA-Z]{1,43}$/.test(text.trim())
export const isMobile = (text: string) => /^1\d{10}$/.test(text.trim())
