/*
 * Builds the import rules for dependency-cruiser out of two ordered lists, the floors written here
 * and the engines read from ARCHITECTURE.md, and adds fixed rules for pages, kinds and the cloud.
 * Position in a list decides who may import whom, so moving an entry changes the rules. The file
 * is read by a relative path while the configuration loads: run it from the root, and keep the
 * heading "The engines", without which the split leaves no table and loading throws.
 */
import { readFileSync } from 'node:fs'

// The floors of the house, top to bottom: a file imports from its own floor and the floors below.
const floors = [
  ['pages'],
  ['kinds'],
  ['features'],
  ['api', 'store'],
  ['components'],
  ['shell', 'config', 'locale', 'utils'],
]
// The folders of features/, as the table of ARCHITECTURE.md names them: each imports from those above it.
const [, table] = readFileSync('ARCHITECTURE.md', 'utf8').split('## The engines')
/**
 * Takes the name in backticks that opens each table row, in the order of the rows, up to the next
 * "## ". A "### " heading contains that text too, so it would end the table early.
 */
const engines = Array.from(table.split('## ')[0].matchAll(/^\| `(\w+)`/gm), ([, name]) => name)
/**
 * `flat` lets it take one floor or several: `['api', 'store']` gives `^src/(api|store)/`, and
 * `[['pages'], ['kinds']]` gives `^src/(pages|kinds)/`.
 */
const folders = (list) => `^src/(${list.flat().join('|')})/`

/**
 * The same `slice(0, i + 1)` means two things below. The floors start at the second, so for
 * `kinds` (i = 0) it yields only `pages`, the floors above, which are forbidden. The engines start
 * at the first, so there it includes the engine itself, and these are the folders allowed.
 */
export default {
  forbidden: [
    {
      name: 'no-circles',
      severity: 'error',
      from: {},
      to: { circular: true, viaOnly: { dependencyTypesNot: ['type-only'] } },
    },
    ...floors.slice(1).map((floor, i) => ({
      name: `${floor.join('-')}-import-from-above`,
      severity: 'error',
      from: { path: folders(floor) },
      to: { path: folders(floors.slice(0, i + 1)) },
    })),
    ...engines.map((engine, i) => ({
      name: `${engine}-imports-from-folders-above-it`,
      severity: 'error',
      from: { path: `^src/features/${engine}/` },
      to: { path: '^src/features/', pathNot: `^src/features/(${engines.slice(0, i + 1).join('|')})/` },
    })),
    {
      name: 'every-engine-has-its-place',
      comment: 'A new folder of features/ is entered in the table of ARCHITECTURE.md.',
      severity: 'error',
      from: { path: '^src/features/', pathNot: `^src/features/(${engines.join('|')})/` },
      to: {},
    },
    {
      name: 'page-families-stay-apart',
      comment: 'What two families need moves down to features.',
      severity: 'error',
      from: { path: '^src/pages/([^/]+)/' },
      to: { path: '^src/pages/([^/]+)/', pathNot: '^src/pages/$1/' },
    },
    {
      name: 'kinds-stay-apart',
      comment: 'A kind may build on another kind only through its files, never through its components.',
      severity: 'error',
      from: { path: '^src/kinds/([^/]+)/' },
      to: { path: '^src/kinds/([^/]+)/.*\\.vue$', pathNot: '^src/kinds/$1/' },
    },
    {
      name: 'cloud-knows-only-plain-data',
      comment: 'The local cloud shares the catalogue, its types and the fixed records with the app, nothing else.',
      severity: 'error',
      from: { path: '^cloud/' },
      to: { path: '^src/', pathNot: '^src/(api/(endpoints|calls)|config|utils)/' },
    },
    {
      name: 'cloud-floors',
      comment: 'What machines and buildings are stands below everything that happens to them.',
      severity: 'error',
      from: { path: '^cloud/model/' },
      to: { path: '^cloud/', pathNot: '^cloud/(core|model)/' },
    },
    { name: 'no-circles-in-the-cloud', severity: 'error', from: { path: '^cloud/' }, to: { circular: true } },
    {
      name: 'app-without-cloud',
      severity: 'error',
      from: { path: '^src/', pathNot: '\\.test\\.ts$' },
      to: { path: '^cloud/' },
    },
  ],
  options: {
    doNotFollow: { path: 'node_modules' },
    tsPreCompilationDeps: true,
    tsConfig: { fileName: 'tsconfig.app.json' },
    enhancedResolveOptions: {
      extensions: ['.ts', '.vue', '.js', '.json'],
      exportsFields: ['exports'],
      conditionNames: ['import', 'types'],
    },
  },
}
