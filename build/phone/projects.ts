import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'
import { gunzipSync } from 'node:zlib'
import app from '../../src/config/manifest.json'
import { CHANGED, LEFT_OUT } from './differences'

const { name, versionName, versionCode, scheme } = app

/** Where the phone projects repeat values of `manifest.json`: the file, the text to replace, the value. */
const PLACES: readonly (readonly [file: string, found: RegExp, value: string | number])[] = [
  ['android/app/build.gradle', /(?<=versionCode )\d+/g, versionCode],
  ['android/app/build.gradle', /(?<=versionName ")[^"]*/g, versionName],
  ['android/app/src/main/res/values/strings.xml', /(?<="(?:app_name|title_activity_main)">)[^<]*/g, name],
  ['android/app/src/main/res/values/strings.xml', /(?<="custom_url_scheme">)[^<]*/g, scheme],
  ['ios/App/App.xcodeproj/project.pbxproj', /(?<=CURRENT_PROJECT_VERSION = )[^;]*/g, versionCode],
  ['ios/App/App.xcodeproj/project.pbxproj', /(?<=MARKETING_VERSION = )[^;]*/g, versionName],
  ['ios/App/App/Info.plist', /(?<=CFBundleDisplayName<\/key>\s*<string>)[^<]*/g, name],
  ['ios/App/App/Info.plist', /(?<=CFBundleURLSchemes<\/key>\s*<array>\s*<string>)[^<]*/g, scheme],
]

function changed(
  file: string,
  text: string,
  changes: readonly (readonly [string | RegExp, string | number])[],
): string {
  return changes.reduce((now, [found, value]) => {
    if (now.split(found).length === 1) throw new Error(`${file} has no place for "${value}"`)
    return now.replaceAll(found, () => String(value))
  }, text)
}
const stamped = (file: string, text: string) =>
  changed(
    file,
    text,
    PLACES.filter(([one]) => one === file).map(([, found, value]) => [found, value]),
  )

/** Gives both projects the app's name, version and scheme; whatever else somebody changed in them stays. */
export function stampProjects() {
  for (const file of new Set(PLACES.map(([one]) => one))) writeFileSync(file, stamped(file, readFileSync(file, 'utf8')))
}

/**
 * Reads a template, a tar archive in Capacitor's command line tool. None of its files has a name over 100 characters,
 * for which the format has an extension.
 */
function* unpacked(archive: string): Generator<readonly [file: string, content: Buffer]> {
  const tar = gunzipSync(readFileSync(`node_modules/@capacitor/cli/assets/${archive}.tar.gz`))
  const field = (from: number, length: number) => tar.toString('utf8', from, from + length).split('\0')[0]!
  for (let at = 0; tar[at];) {
    const size = parseInt(field(at + 124, 12), 8)
    const content = at + 512
    if (field(at + 156, 1) === '0') yield [field(at, 100), tar.subarray(content, content + size)]
    at = content + Math.ceil(size / 512) * 512
  }
}

/** Both projects, made from the templates and our differences, without pictures. */
export function fromTemplates(): ReadonlyMap<string, Buffer> {
  const files = new Map<string, Buffer>()
  for (const [folder, archive] of [
    ['android', 'android-template'],
    ['ios', 'ios-spm-template'],
  ] as const)
    for (const [name, content] of unpacked(archive)) {
      const file = `${folder}/${name}`
      if (LEFT_OUT.test(file) || file.endsWith('.png')) continue
      const ours = CHANGED[file]
      files.set(file, ours ? Buffer.from(stamped(file, changed(file, content.toString(), ours))) : content)
    }
  return files
}

/** The team that signs the iPhone's app. Xcode writes it down once somebody has chosen it there; it is no difference. */
const TEAM = /^\s*DEVELOPMENT_TEAM = .*;\n/gm
export const withoutTeam = (text: string) => text.replace(TEAM, '')

export function renewProjects() {
  for (const [file, content] of fromTemplates()) {
    const [team = ''] = (existsSync(file) && readFileSync(file, 'utf8').match(TEAM)) || []
    mkdirSync(dirname(file), { recursive: true })
    writeFileSync(file, team ? content.toString().replace(/CODE_SIGN_STYLE = .*;\n/g, `$&${team}`) : content)
  }
}
