// Finds routes of config/pages.ts without a file, and pages without a route.
import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import process from 'node:process'

/**
 * Reads the table as text, so a row must be indented by two spaces and open with its quoted marks;
 * rows marked `N` are left out.
 */
const routes = [...readFileSync('src/config/pages.ts', 'utf8').matchAll(/^ {2}'([^']+)': \['(\w*)'/gm)]
  .filter(([, , marks]) => !marks.includes('N'))
  .map((row) => row[1])
const files = readdirSync('src/pages', { withFileTypes: true, recursive: true })
  .map((file) => join(file.parentPath, file.name).replaceAll('\\', '/'))
  .filter((file) => file.endsWith('.vue') && !file.includes('/components/'))

/**
 * Cuts `src/` and `.vue` off to compare: `src/pages/user/index.vue` becomes `pages/user/index`.
 */
const problems = [
  ...routes.filter((route) => !existsSync(`src/${route}.vue`)).map((route) => `has no file: ${route}`),
  ...files.filter((file) => !routes.includes(file.slice(4, -4))).map((file) => `has no route: ${file}`),
]
for (const problem of problems) console.log(problem)
console.log(`${routes.length} routes`)
process.exitCode = problems.length ? 1 : 0
