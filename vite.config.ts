import { fileURLToPath } from 'node:url'

import tailwindcss from '@tailwindcss/vite'
import vue from '@vitejs/plugin-vue'
import { playwright } from '@vitest/browser-playwright'
import type { Plugin } from 'vite'
import { defineConfig } from 'vitest/config'

import packageFile from './package.json' with { type: 'json' }
import { aboutPage } from './tools/aboutPage.mjs'
import { buildFolder } from './tools/buildFolder.mjs'
import { addScript } from './tools/buildScript.mjs'
import { findChromium } from './tools/chromium.mjs'
import { notePackages, writeLicenses } from './tools/licenses.mjs'
import { bundlePopups, forgetPopups } from './tools/popups.mjs'
import { writeSecurityPolicy } from './tools/securityPolicy.mjs'
import { compileStartFilesAhead, startFiles } from './tools/startFiles.mjs'
import { writeRelease } from './tools/writeRelease.mjs'

// Bundled up front: a library found in the middle of a test run would reload the page.
const libraries = [
  ...Object.keys(packageFile.dependencies).filter((name) => !/^(@fontsource|zxing)/.test(name)),
  'zxing-wasm/reader',
  'zxing-wasm/writer',
  '@e965/xlsx',
]

/** In the head the stylesheet would hold back the splash, which brings its own styles along. */
const paintSplashFirst: Plugin = {
  name: 'paint-splash-first',
  transformIndexHtml: {
    order: 'post',
    handler(html, { path }) {
      if (path !== '/index.html') return html
      const [link = ''] = /<link rel="stylesheet"[^>]*>/.exec(html) ?? []
      return html.replace(link, '').replace('</body>', `${link}</body>`)
    },
  },
}

const SHELL_FILE = 'assets/shell-'

export default defineConfig({
  plugins: [
    vue({ features: { optionsAPI: false } }),
    tailwindcss(),
    paintSplashFirst,
    addScript('/firebase-messaging-sw.js', 'src/notifications/worker/index.ts'),
    bundlePopups,
    forgetPopups,
    compileStartFilesAhead,
    writeSecurityPolicy,
    writeRelease,
    aboutPage,
    notePackages(),
    writeLicenses,
  ],
  resolve: {
    alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) },
  },
  worker: { plugins: () => [notePackages()] },
  optimizeDeps: { include: libraries, rolldownOptions: { plugins: [forgetPopups] } },
  build: {
    outDir: buildFolder,
    target: 'es2022',
    sourcemap: false,
    // Scripts name each other by what stays: else one changed word would rename most of them.
    chunkImportMap: true,
    modulePreload: {
      polyfill: false,
      // A phone has the files of its shell at hand: their names would only weigh on the browsers' first script.
      resolveDependencies: (file, needed) =>
        file.startsWith(SHELL_FILE) ? needed.filter((name) => name.endsWith('.css')) : needed,
    },
    // The first script names every other one: their titles alone weigh some kilobytes there.
    rolldownOptions: {
      output: {
        chunkFileNames: ({ facadeModuleId }) =>
          facadeModuleId?.endsWith('app/native/shell.ts')
            ? `${SHELL_FILE}[hash:7].js`
            : 'assets/[hash:7].js',
        codeSplitting: { groups: startFiles },
      },
    },
  },
  test: {
    include: ['src/**/*.test.ts', 'about/**/*.test.ts', 'service/**/*.test.ts'],
    setupFiles: ['src/ui/style.css', 'src/testing/patience.ts'],
    // On a busy machine things take their time; only what never comes is a fault.
    testTimeout: 30_000,
    // `npm test` names what needed its second try, as with journeys: a fault to find.
    retry: process.env.CI ? 1 : 0,
    expect: { poll: { timeout: 10_000 } },
    clearMocks: true,
    restoreMocks: true,
    browser: {
      enabled: true,
      headless: true,
      screenshotFailures: false,
      provider: playwright({
        launchOptions: {
          executablePath: findChromium(),
          // A microphone that beeps, allowed without a question.
          args: ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'],
          // Not as an option of the context, or no test could travel.
          env: { ...process.env, TZ: 'Europe/Moscow' },
        },
        contextOptions: { locale: 'ru-RU' },
      }),
      instances: [{ browser: 'chromium' }],
    },
  },
})
