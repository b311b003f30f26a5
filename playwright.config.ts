/*
 * Runs the journeys in a local Chromium set up as a touch phone, with generous time limits.
 */
import { defineConfig } from '@playwright/test'
import { findChromium } from './scripts/chromium.mjs'

/**
 * Up to four workers run tests at once, even those of one file, so no test may count on another's
 * order.
 */
export default defineConfig({
  testDir: 'journeys',
  outputDir: 'node_modules/.tmp/journeys',
  globalSetup: './journeys/setup.ts',
  reporter: process.env.CI ? 'line' : 'list',
  forbidOnly: !!process.env.CI,
  workers: 4,
  fullyParallel: true,
  // machines are busy at times
  timeout: 240_000,
  expect: { timeout: 30_000 },
  use: {
    viewport: { width: 390, height: 844 },
    deviceScaleFactor: 2,
    isMobile: true,
    hasTouch: true,
    launchOptions: {
      executablePath: findChromium(),
      args: ['--disable-quic', '--disable-component-update', '--disable-sync', '--disable-background-networking'],
    },
  },
})
