// Draws the icons and start screens of both phone projects from build/phone/mark.svg: `node scripts/icons.mjs`.
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'
import { chromium } from '@playwright/test'
import { findChromium } from './chromium.mjs'

const BLUE = '#1962FF'
const mark = readFileSync('build/phone/mark.svg', 'utf8')

/**
 * `size`: in px. `blue`: the background, with corners of so many per cent; none without it. `part`: how much of the
 * picture is used. `zoom`: scale of the mark, by default larger where no phone cuts off the edges.
 */
const pictures = {
  'ios/App/App/Assets.xcassets/AppIcon.appiconset/AppIcon-512@2x.png': { size: 1024, blue: 0 },
  'android/app/src/main/res/drawable-nodpi/splash.png': { size: 1152, part: 2 / 3 },
}
// the start screen, whose picture is as high as the screen; iOS wants a copy for each scale
for (const copy of ['', '-1', '-2'])
  pictures[`ios/App/App/Assets.xcassets/Splash.imageset/splash-2732x2732${copy}.png`] = {
    size: 2732,
    blue: 0,
    zoom: 0.23,
  }
for (const [density, scale] of Object.entries({ mdpi: 1, hdpi: 1.5, xhdpi: 2, xxhdpi: 3, xxxhdpi: 4 })) {
  const folder = `android/app/src/main/res/mipmap-${density}`
  pictures[`${folder}/ic_launcher.png`] = { size: 48 * scale, blue: 22, part: 0.92 }
  pictures[`${folder}/ic_launcher_round.png`] = { size: 48 * scale, blue: 50, part: 0.92 }
  pictures[`${folder}/ic_launcher_foreground.png`] = { size: 108 * scale }
}

const browser = await chromium.launch({ executablePath: findChromium() })
const page = await browser.newPage()
for (const [file, { size, blue, part = 1, zoom = blue === undefined ? 1 : 1.25 }] of Object.entries(pictures)) {
  await page.setViewportSize({ width: size, height: size })
  await page.setContent(`<style>
    body { display: grid; place-items: center; height: 100vh; margin: 0 }
    div { width: ${part * 100}%; height: ${part * 100}%; overflow: hidden; border-radius: ${blue ?? 0}%;
      background: ${blue === undefined ? 'none' : BLUE} }
    svg { display: block; scale: ${zoom} }
  </style><div>${mark}</div>`)
  mkdirSync(dirname(file), { recursive: true })
  writeFileSync(file, await page.screenshot({ omitBackground: blue !== 0 }))
}
await browser.close()
