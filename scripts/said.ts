// `npm run said`: what all pages say, ask the cloud and send that they did not on `main`. For whoever reviews a change.
import { execFileSync, spawn } from 'node:child_process'
import { cpSync, existsSync, mkdirSync, readFileSync, rmSync, symlinkSync } from 'node:fs'
import { join, resolve } from 'node:path'
import process from 'node:process'
import { kindIds } from '../src/config/kinds'

const words = process.argv.slice(2)
/**
 * Without any kind among the words all kinds are compared; the first word that is no kind names
 * the git revision to compare with.
 */
const kinds = kindIds.filter((kind) => !words.some((word) => kindIds.includes(word as never)) || words.includes(kind))
const before = words.find((word) => !kindIds.includes(word as never)) ?? 'main'

const SCRIBE = 'proof/pages/said.ts'
const here = process.cwd()
const old = resolve('.local/said')

/** The files as they were, with the packages of today. */
function goBack() {
  rmSync(old, { recursive: true, force: true })
  mkdirSync(old, { recursive: true })
  // The archive passes through memory on its way to `tar`, hence the limit of 1 GiB.
  const files = execFileSync('git', ['archive', before], { maxBuffer: 1 << 30 })
  execFileSync('tar', ['-x', '-C', old], { input: files })
  symlinkSync(join(here, 'node_modules'), join(old, 'node_modules'), 'junction')
  // Today's scribe replaces the old one, so both trees are read in the same way and differ only in
  // what their pages say.
  cpSync(SCRIBE, join(old, SCRIBE))
}

/** What the pages of a kind say in one of the two trees. */
async function said(root: string, kind: string): Promise<ReadonlySet<string>> {
  const to = join(old, `${kind}-${root === here ? 'now' : 'before'}.txt`)
  // Runs in a process of its own with `root` as working directory, so that relative paths lead
  // into that tree.
  const run = `
    import { startVitest } from 'vitest/node'
    const said = { extends: true, test: { name: 'said', include: ['${SCRIBE}'], environment: 'jsdom' } }
    const vitest = await startVitest('test', ['${SCRIBE}'], { run: true, project: 'said' }, {
      cacheDir: '.local/vite',
      test: { projects: [said] },
    })
    await vitest.close()`
  const env = { ...process.env, SAID_OF: kind, SAID_TO: to }
  const child = spawn(process.execPath, ['--input-type=module', '-e', run], { cwd: root, env })
  let told = ''
  for (const stream of [child.stdout, child.stderr]) stream.on('data', (text) => (told += text))
  await new Promise((done) => child.on('exit', done))
  // The file tells whether the run worked, not the exit code; `goBack` has emptied the folder, so
  // it cannot be left from an earlier run.
  if (!existsSync(to)) throw new Error(`nobody could look around in ${root}:\n${told}`)
  return new Set(readFileSync(to, 'utf8').split('\n'))
}

goBack()
for (const kind of kinds) {
  const [was, is] = await Promise.all([said(old, kind), said(here, kind)])
  // Compares sets of lines: a changed order or number of repeats does not show, and an altered
  // line appears as one `-` and one `+`.
  const changes = [
    ...[...was].filter((line) => !is.has(line)).map((line) => `- ${line}`),
    ...[...is].filter((line) => !was.has(line)).map((line) => `+ ${line}`),
  ]
  console.log(`\n== ${kind}: ${changes.length || 'no'} lines differ from ${before}`)
  const pages = new Map<string, string[]>()
  // Splits `- pages/user/index<tab>Hello` into `-`, `pages/user/index` and `Hello`, to gather the
  // changes under their page.
  for (const [sign = '', page = '', words = ''] of changes.map((line) => line.split(/ (.*?)\t/)))
    pages.set(page, [...(pages.get(page) ?? []), `${sign} ${words}`])
  for (const [page, lines] of pages) console.log(`\n${page}\n${lines.join('\n')}`)
}
rmSync(old, { recursive: true, force: true })
