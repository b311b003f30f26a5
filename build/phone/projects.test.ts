/*
 * Checks the Android and iOS projects as they lie on the disk, without building either. Loading
 * the module already lists both source folders and reads `Info.plist`, the Xcode project and the
 * Android manifest, so if one of them is missing, no test starts. The tests then compare these
 * shared values with the templates and their listed differences, the language packs, the resources
 * that are named and the installed plugins. Paths are relative: run it from the root, with
 * `node_modules` in place.
 */
import { existsSync, readdirSync, readFileSync, statSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { expect, it } from 'vitest'
import app from '../../src/config/manifest.json'
import { dependencies, devDependencies, version } from '../../package.json'
import { packs } from '../texts'
import { OURS } from './differences'
import { fromTemplates, withoutTeam } from './projects'

const read = (file: string) => readFileSync(file, 'utf8')
const MAIN = 'android/app/src/main'
const IOS = 'ios/App/App'
/**
 * It is not anchored, so a path with "assets" or "public" anywhere in it counts as generated.
 */
const GENERATED = /assets|public|config\.(xml|json)$/
/**
 * `Assets.xcassets` is cut out for the test alone, as its name contains "assets" and its pictures
 * would otherwise be dropped. The path returned keeps it, with forward slashes on every system.
 */
const inside = (folder: string) =>
  readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .map((file) => join(folder, file).replaceAll('\\', '/'))
    .filter((file) => !GENERATED.test(file.replace('Assets.xcassets', '')) && statSync(file).isFile())
const files = [MAIN, IOS].flatMap(inside)
const ending = (...ends: string[]) => files.filter((file) => ends.some((end) => file.endsWith(end)))

/**
 * `DOMParser` does not throw on broken XML but puts a `parsererror` element into the document, so
 * this turns it into an error that names the file.
 */
function parsed(file: string): Document {
  const document = new DOMParser().parseFromString(read(file), 'application/xml')
  const fault = document.querySelector('parsererror')?.textContent
  if (fault) throw new Error(`${file}: ${fault}`)
  return document
}

type Value = string | boolean | Value[] | { [key: string]: Value }
/**
 * In a `dict`, keys and values are siblings: of key, string, key, true, the keys at 0 and 2 take
 * the elements at 1 and 3, and the values themselves add nothing. Numbers and dates stay text.
 */
function valueOf(node: Element): Value {
  const inside = [...node.children]
  switch (node.tagName) {
    case 'dict':
      return Object.fromEntries(
        inside.flatMap((key, i) => (key.tagName === 'key' ? [[key.textContent, valueOf(inside[i + 1]!)]] : [])),
      )
    case 'array':
      return inside.map(valueOf)
    case 'true':
    case 'false':
      return node.tagName === 'true'
    default:
      return node.textContent
  }
}
/**
 * The first `dict` in document order is the outermost one.
 */
const plist = valueOf(parsed(`${IOS}/Info.plist`).querySelector('dict')!) as Record<string, Value>
const project = read('ios/App/App.xcodeproj/project.pbxproj')
const androidManifest = parsed(`${MAIN}/AndroidManifest.xml`)

it('both projects are the templates of Capacitor, with the name and version of the app and the listed differences', () => {
  expect(version).toBe(app.versionName)
  const made = fromTemplates()
  for (const [file, content] of made)
    expect(withoutTeam(read(file)), `${file} is out of step: run \`npm run phone -- renew\``).toBe(content.toString())
  // our pictures replace those of the template
  const others = files.filter((file) => !/(ic_launcher.*|AppIcon.*|splash-.*)\.png$/.test(file))
  // Equal in both directions: a file that neither the templates nor OURS know fails, and so does
  // an entry of OURS that is not on the disk. `splash.png` stays in the comparison, because the
  // pattern above wants a hyphen after "splash".
  expect(others.filter((file) => !made.has(file)).sort()).toEqual([...OURS].sort())
})

it('Android declares what the app may ask for, and opens it by its scheme', () => {
  // the store asks for the reason of each, also of those that plugins bring along
  const permissions =
    'ACCESS_NETWORK_STATE CALL_PHONE CAMERA INSTALL_SHORTCUT INTERNET MODIFY_AUDIO_SETTINGS POST_NOTIFICATIONS RECORD_AUDIO VIBRATE'
  // Folders without a manifest at this place add nothing.
  const brought = readdirSync('node_modules/@capacitor').flatMap((plugin) => {
    const manifest = `node_modules/@capacitor/${plugin}/android/src/main/AndroidManifest.xml`
    return existsSync(manifest) ? [...parsed(manifest).querySelectorAll('uses-permission')] : []
  })
  const ours = [...androidManifest.querySelectorAll('uses-permission')]
  // Only the last part counts: `com.android.launcher.permission.INSTALL_SHORTCUT` becomes
  // `INSTALL_SHORTCUT`.
  const names = (list: readonly Element[]) => list.map((one) => one.getAttribute('android:name')!.split('.').pop()!)
  const removed = names(ours.filter((one) => one.getAttribute('tools:node') === 'remove'))
  // An entry marked `remove` stands in our own manifest as well, so it has to be filtered from
  // both lists. The set merges what the app and a plugin both declare.
  const asked = new Set(names([...ours, ...brought]).filter((name) => !removed.includes(name)))
  expect([...asked].sort().join(' ')).toBe(permissions)
  // `*|name` is needed because `android:name` belongs to a namespace, which a plain `[name]` would
  // not match.
  const opened = androidManifest.querySelector('intent-filter:has([*|name="android.intent.category.BROWSABLE"]) data')
  expect(opened?.getAttribute('android:scheme')).toBe('@string/custom_url_scheme')
})

it('iPhones are told in every language why something is asked for: an app without the text is ended', () => {
  const asked = Object.keys(plist).filter((key) => key.endsWith('UsageDescription'))
  expect(asked).toEqual(expect.arrayContaining(['NSCameraUsageDescription', 'NSMicrophoneUsageDescription']))
  for (const language of packs()) {
    const file = `${IOS}/${language}.lproj/InfoPlist.strings`
    const todo = `write ${file} like the one in en.lproj, then run \`npm run phone -- renew\``
    expect(existsSync(file), todo).toBe(true)
    const lines = read(file).trim().split('\n')
    // A line of any other form, even a blank one or a comment, becomes `undefined` and fails the
    // comparison. So each file holds exactly the keys of `Info.plist`, once each.
    expect(lines.map((line) => /^"(\w+)" = "[^"]+";$/.exec(line)?.[1]).sort(), file).toEqual(asked.sort())
  }
})

it('every resource that is named is there, and every file can be read', () => {
  // Names have the form in which they are used: `res/drawable-nodpi/splash.png` gives
  // `drawable/splash`, and an entry of a `values` file gives its tag and name, such as
  // `string/custom_url_scheme`. Capacitor's own resources count too, as ours may refer to them.
  const defined = new Set(
    [...files, ...inside('node_modules/@capacitor/android/capacitor/src/main')]
      .filter((file) => /\/res\/.*\.(xml|png)$/.test(file))
      .flatMap((file) => {
        const folder = dirname(file).split('/').pop()!.split('-')[0]!
        if (folder !== 'values') return `${folder}/${file.split('/').pop()!.split('.')[0]}`
        return [...parsed(file).querySelectorAll('resources > *')].map(
          (one) => `${one.tagName}/${one.getAttribute('name')}`,
        )
      }),
  )
  const missing = ending('.xml', '.java').flatMap((file) => {
    const names = file.endsWith('.java')
      ? [...read(file).matchAll(/\bR\.(\w+)\.(\w+)/g)]
      : [...read(file).matchAll(/@(\w+)\/([\w.]+)/g)]
    return names.map(([, type, name]) => `${type}/${name}`).filter((one) => !defined.has(one))
  })
  expect(missing).toEqual([])

  // The result is not used: parsing throws if a file is broken.
  for (const file of ending('.plist', '.storyboard', '.xcprivacy')) parsed(file)
  for (const file of ending('Contents.json')) {
    const { images = [] } = JSON.parse(read(file)) as { images?: { filename: string }[] }
    for (const { filename } of images) expect(existsSync(join(dirname(file), filename)), filename).toBe(true)
  }
  const packed = [...project.matchAll(/PBXFileReference;.*? path = "?([^";]+)"?; sourceTree = "<group>"/g)]
  for (const [, path] of packed.filter(([, path]) => !GENERATED.test(path!)))
    expect(existsSync(join(IOS, path!)), path).toBe(true)
})

it('both projects hold the plugins that the app uses, as the last `npm run phone` left them', () => {
  // A dependency counts as a plugin if its `package.json` has a `capacitor` field; other libraries
  // are not expected in the lists.
  const plugins = Object.keys(dependencies).filter(
    (name) => (JSON.parse(read(`node_modules/${name}/package.json`)) as { capacitor?: object }).capacitor,
  )
  for (const [list, held] of [
    ['android/capacitor.settings.gradle', /node_modules\/(.*?)\/android'/g],
    ['ios/App/CapApp-SPM/Package.swift', /node_modules\/(.*?)"/g],
  ] as const)
    expect([...read(list).matchAll(held)].map(([, name]) => name).sort(), list).toEqual(plugins.sort())
  // The version is compared as written, so a range such as `^1.2.3` in `package.json` would not
  // match an exact one here.
  expect(read('ios/App/CapApp-SPM/Package.swift')).toContain(`exact: "${devDependencies['@capacitor/ios']}"`)
})
