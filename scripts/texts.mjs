// Finds keys that the code names without a text, texts that nothing names, and what a language lacks.
import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import process from 'node:process'

const read = (file) => JSON.parse(readFileSync(file, 'utf8'))
const TABLE = 'src/config/languages.json'
const languages = read(TABLE)
const old = readFileSync('public/old.html', 'utf8')
const { en, ...others } = Object.fromEntries(
  readdirSync('src/locale')
    .filter((file) => file.endsWith('.json'))
    .map((file) => [file.slice(0, -5), read(join('src/locale', file))]),
)
const source = readdirSync('src', { withFileTypes: true, recursive: true })
  .filter((file) => file.isFile() && /\.(vue|ts)$/.test(file.name) && !file.name.endsWith('.test.ts'))
  .map((file) => readFileSync(join(file.parentPath, file.name), 'utf8'))
  .join('\n')

// quoted texts with a dot in them, or given to `t` directly
const named = new Set(source.match(/(?<=['"`])[\w-]+(?:\.[^'"`\n$]+)+(?=['"`])|(?<=\bt\(')\w+(?=')/g))
// keys that are completed at run time: the text up to the first `${`
const begun = [...new Set(source.match(/(?<=`)[\w-]+\.[^`\n$]*(?=\$\{)/g))]
const used = (key) => named.has(key) || begun.some((start) => key.startsWith(start))

/** the same as in src/locale/index.ts */
const GAP = /\{(\w+)(?::([^|}]*)\|([^}]*))?\}/g
const gapsOf = (text) =>
  [...text.matchAll(GAP)].map(([gap, name, , many]) => ({ gap, name, isPlural: many !== undefined }))

/** What is wrong with the gaps of a text: a value is filled in by its name, and a plural counts by it. */
function gapProblems(text, english) {
  if (/[{}]/.test(text.replace(GAP, ''))) return ['a brace stands alone: a gap is {name} or {name:unit|units}']
  const [gaps, model] = [gapsOf(text), gapsOf(english)]
  const missing = model.filter(({ name, isPlural }) => !isPlural && !gaps.some((gap) => gap.name === name))
  const strange = gaps.filter(({ name }) => !model.some((gap) => gap.name === name))
  if (strange.length)
    return strange.map(({ gap, name, isPlural }) => {
      const alike = model.filter((one) => one.isPlural === isPlural)
      const names = [...new Set((alike.length ? alike : model).map((one) => one.name))].join(' or ')
      return names
        ? `in ${gap}, "${name}" has to be called "${names}"`
        : `${gap} has to go: there is nothing to fill it with`
    })
  return missing.map(({ gap }) => `${gap} is missing`)
}

/** Where the code fills a text with other values than the English one has gaps for. */
const callProblems = [...source.matchAll(/\bt\(\s*'([^']+)',\s*\{((?:[^{}()]|\([^()]*\))*)\}/g)].flatMap(
  ([, key, given]) => {
    if (!en[key] || given.includes('...')) return []
    const values = given.split(/,(?![^(]*\))/).flatMap((part) => part.split(':')[0].trim() || [])
    const gaps = new Set(gapsOf(en[key]).map(({ name }) => name))
    return [
      ...[...gaps].filter((name) => !values.includes(name)).map((name) => `no value is given for {${name}} of ${key}`),
      ...values.filter((name) => !gaps.has(name)).map((name) => `${key} has no {${name}}, for which a value is given`),
    ]
  },
)

const properCode = (code) => {
  try {
    return Intl.getCanonicalLocales(code)[0]
  } catch {
    return undefined // not even the form of one
  }
}
/** What is wrong with the row of a language. */
function rowProblems(code) {
  const { name, tabs, short, cloud } = languages[code] ?? {}
  const proper = properCode(code)
  const rest = Object.keys(languages).filter((other) => other !== code)
  const hasPack = code === 'en' || code in others
  return [
    proper !== code &&
      `${code} is no locale: call it ${proper ? `"${proper}"` : 'by a code such as "de" or "pt-BR"'} in ${TABLE}, and its pack too`,
    short &&
      rest.some((other) => short === other || short === languages[other].short) &&
      `${code} has the "short" of another language in ${TABLE}, which would be chosen instead: it is what the cloud calls it in its lists`,
    cloud && properCode(cloud) !== cloud && `${code} has a "cloud" in ${TABLE} that is no locale: ${cloud}`,
    hasPack && !name && `${code} has a pack but is not offered: give it a "name" in ${TABLE}`,
    name && !hasPack && !tabs && `${code} is offered but has no pack: write src/locale/${code}.json`,
    hasPack && tabs && `${code} has a pack, over which its "tabs" would win: take them out of ${TABLE}`,
    hasPack &&
      !old.includes(`lang="${code}"`) &&
      `${code} is missing in public/old.html: add a <div lang="${code}"> there`,
  ].filter(Boolean)
}

const problems = [
  ...Object.keys(en)
    .filter((key) => !used(key))
    .map((key) => `named by nothing: ${key}`),
  ...begun
    .filter(
      (start) => /^(page|pages|common|privacy)\./.test(start) && !Object.keys(en).some((key) => key.startsWith(start)),
    )
    .map((start) => `no text begins with: ${start}`),
  ...callProblems,
  ...[...new Set([...Object.keys(languages), ...Object.keys(others)])].flatMap(rowProblems),
  ...Object.entries({ en, ...others }).flatMap(([code, pack]) => [
    ...Object.keys(en)
      .filter((key) => !pack[key])
      .map((key) => `${code} has no text: ${key}`),
    ...Object.keys(pack)
      .filter((key) => !(key in en))
      .map((key) => `en has no text: ${key}`),
    ...Object.keys(pack).flatMap((key) =>
      gapProblems(pack[key], en[key] ?? pack[key]).map((problem) => `${code}, text ${key}: ${problem}`),
    ),
  ]),
]
for (const problem of problems) console.log(problem)
console.log(`${Object.keys(en).length} texts in each of ${Object.keys(others).length + 1} languages`)
process.exitCode = problems.length ? 1 : 0
