import type { Plugin } from 'postcss'

/**
 * text-align: start -> text-align: var(--start). On a page that is read from right to left, look.css gives each text
 * the order of its own language, and a plain "start" would follow that instead of the page.
 */
export function sides(): Plugin {
  return {
    postcssPlugin: 'sides',
    Declaration(decl) {
      if (decl.prop === 'text-align' && /^(start|end)$/.test(decl.value)) decl.value = `var(--${decl.value})`
    },
  }
}
