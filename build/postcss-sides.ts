import type { Plugin } from 'postcss'

/**
 * text-align: start -> text-align: var(--start). Under a page that is read from right to left every text keeps its own
 * order (look.css), and a plain "start" would follow the text instead of the page.
 */
export function sides(): Plugin {
  return {
    postcssPlugin: 'sides',
    Declaration(decl) {
      if (decl.prop === 'text-align' && /^(start|end)$/.test(decl.value)) decl.value = `var(--${decl.value})`
    },
  }
}
