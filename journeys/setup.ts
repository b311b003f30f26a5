import { buildInto } from '../scripts/build.mjs'

/** One build of each market for all journeys, in a folder that several runs of the tests never share. */
export default function setup() {
  const folder = (process.env.JOURNEYS_DIST ??= `node_modules/.tmp/journeys-${process.pid}/dist`)
  for (const MARKET of ['en', 'cn']) buildInto(`${folder}/${MARKET}`, { ...process.env, MARKET })
}
