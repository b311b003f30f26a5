/// <reference types="vitest/config" />
import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vite'
import { answerShapes } from './build/contract.ts'
import { isFirst, isHome } from './build/first.ts'
import { glyphSprite } from './build/glyphs.ts'
import { publicKey } from './build/local-key.ts'
import { homeAhead, readyAhead } from './build/ready.ts'
import { rpx } from './build/postcss-rpx.ts'
import { sides } from './build/postcss-sides.ts'
import { settings } from './build/settings.ts'
import { textPacks } from './build/texts.ts'

const cloud = `http://127.0.0.1:${process.env.CLOUD_PORT ?? 5212}`

export default defineConfig({
  plugins: [
    vue({ features: { optionsAPI: !!process.env.VITEST } }),
    glyphSprite(),
    textPacks(),
    answerShapes(),
    readyAhead('app', 'home'),
    homeAhead(),
  ],
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
  optimizeDeps: { entries: ['index.html', 'src/**/*.vue'] },
  // several servers can run side by side
  cacheDir: `node_modules/.vite/${process.env.PORT ?? 'app'}`,
  css: { postcss: { plugins: [rpx(), sides()] } },
  define: {
    __BUILD__: JSON.stringify(settings(process.env, publicKey())),
    // a constant, so that code for the other market is left out
    '__BUILD__.LANG': JSON.stringify(process.env.MARKET === 'cn' ? 'cn' : 'en'),
  },
  server: {
    host: '127.0.0.1',
    port: Number(process.env.PORT ?? 5210),
    strictPort: true,
    proxy: Object.fromEntries(
      [
        '/api',
        '/test/api',
        '/map',
        '/v2/event',
        '/local',
        '/mailbox',
        '/staff',
        '/files',
        '/ics-webpage',
        '/static-apps',
        '/web/help',
      ].map((path) => [path, { target: cloud, ws: true }]),
    ),
  },
  build: {
    target: 'es2022',
    modulePreload: { polyfill: false },
    outDir: process.env.OUT_DIR ?? 'dist',
    emptyOutDir: true,
    assetsInlineLimit: 2048,
    chunkSizeWarningLimit: 1000,
    rolldownOptions: {
      treeshake: {
        // what the phone's bridge brings along and nobody uses is left out
        manualPureFunctions: ['registerPlugin'],
        // the cipher of domestic passwords is no part of the overseas app
        moduleSideEffects: [{ test: /node_modules\/(des\.js|inherits|minimalistic-assert)\//, sideEffects: false }],
      },
      output: {
        codeSplitting: {
          groups: [
            // one request each: what everybody needs at once, what several pages share, what pages of devices share
            { name: 'app', test: isFirst(), priority: 4 },
            { name: 'home', test: isHome(), priority: 3 },
            {
              name: 'parts',
              test: /src\/(components|features\/(session|agreements|account|projects\/projects))\b/,
              minShareCount: 3,
              priority: 2,
            },
            { name: 'devices', test: /src\/(features|kinds)\//, minShareCount: 3, priority: 1 },
          ],
        },
      },
    },
  },
  test: {
    // machines are busy at times
    testTimeout: 240_000,
    hookTimeout: 240_000,
    setupFiles: 'build/patience.ts',
    projects: [
      // many small files: a browser's objects are loaded once for all of them, and each has its own
      { extends: true, test: { name: 'app', include: ['src/**/*.test.ts'], environment: 'jsdom', pool: 'vmForks' } },
      { extends: true, test: { name: 'cloud', include: ['cloud/**/*.test.ts'] } },
      // its people have a screen of their own, which they put in place of jsdom's
      { extends: true, test: { name: 'proof', include: ['{build,proof}/**/*.test.ts'], environment: 'jsdom' } },
    ],
    onUnhandledError: ({ name }) =>
      // as in the app: the request client has told the user already
      name === 'CallError' ||
      // a page was still loading its parts when the last test of a file had ended
      name === 'EnvironmentTeardownError'
        ? false
        : undefined,
  },
})
