import { readFileSync, writeFileSync } from 'node:fs'
import app from '../../src/config/manifest.json'

const { name, versionName, versionCode, scheme } = app

/** Where the phone projects say what the app's own record knows: the file, what stands there, what should. */
const places: readonly (readonly [file: string, found: RegExp, value: string | number])[] = [
  ['android/app/build.gradle', /(?<=versionCode )\d+/g, versionCode],
  ['android/app/build.gradle', /(?<=versionName ")[^"]*/g, versionName],
  ['android/app/src/main/res/values/strings.xml', /(?<="(?:app_name|title_activity_main)">)[^<]*/g, name],
  ['android/app/src/main/res/values/strings.xml', /(?<="custom_url_scheme">)[^<]*/g, scheme],
  ['ios/App/App.xcodeproj/project.pbxproj', /(?<=CURRENT_PROJECT_VERSION = )[^;]*/g, versionCode],
  ['ios/App/App.xcodeproj/project.pbxproj', /(?<=MARKETING_VERSION = )[^;]*/g, versionName],
  ['ios/App/App/Info.plist', /(?<=CFBundleDisplayName<\/key>\s*<string>)[^<]*/g, name],
  ['ios/App/App/Info.plist', /(?<=CFBundleURLSchemes<\/key>\s*<array>\s*<string>)[^<]*/g, scheme],
]

/** The files of both projects as they should be. */
export function stamped(): ReadonlyMap<string, string> {
  const files = new Map<string, string>()
  for (const [file, found, value] of places) {
    const text = files.get(file) ?? readFileSync(file, 'utf8')
    if (!text.match(found)) throw new Error(`${file} has no place for "${value}"`)
    files.set(file, text.replace(found, String(value)))
  }
  return files
}

/** Gives both projects the app's name, version and scheme. */
export const stampProjects = () => stamped().forEach((text, file) => writeFileSync(file, text))
