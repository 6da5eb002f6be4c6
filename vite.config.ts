import { fileURLToPath } from 'node:url'

import tailwindcss from '@tailwindcss/vite'
import vue from '@vitejs/plugin-vue'
import { playwright } from '@vitest/browser-playwright'
import type { Plugin, Rolldown } from 'vite'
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

// Optimized in advance: a library discovered during a test run would reload the page.
const libraries = [
  ...Object.keys(packageFile.dependencies).filter((name) => !/^(@fontsource|zxing)/.test(name)),
  'zxing-wasm/reader',
  'zxing-wasm/writer',
  '@e965/xlsx',
]

/** Moves the stylesheet out of the head, where it would delay the splash, which has inline styles. */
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
const SIGN_IN_FILE = 'assets/sign-in-'

function nameFile({ facadeModuleId, moduleIds }: Rolldown.PreRenderedChunk): string {
  if (facadeModuleId?.endsWith('app/native/shell.ts')) return `${SHELL_FILE}[hash:7].js`
  const isSignIn = moduleIds.some((id) => id.endsWith('keycloak-js/lib/keycloak.js'))
  return isSignIn ? `${SIGN_IN_FILE}[hash:7].js` : 'assets/[hash:7].js'
}

export default defineConfig({
  plugins: [
    vue({ features: { optionsAPI: false } }),
    tailwindcss(),
    paintSplashFirst,
    addScript('/firebase-messaging-sw.js', 'src/notifications/worker/index.ts'),
    bundlePopups,
    forgetPopups,
    compileStartFilesAhead,
    writeSecurityPolicy(''),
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
    // Imports use stable names that a map resolves. Otherwise a changed file would get a new name, and so
    // would every file that imports it.
    chunkImportMap: true,
    modulePreload: {
      polyfill: false,
      // No preload lists for native shells, which have all files locally: the lists would enlarge the first
      // script of browsers. None for the sign-in either: Safari wouldn't ask again for a file whose preload was
      // lost, and nobody could sign in.
      resolveDependencies: (file, needed) =>
        file.startsWith(SHELL_FILE) || file.startsWith(SIGN_IN_FILE)
          ? needed.filter((name) => name.endsWith('.css'))
          : needed,
    },
    // File names without titles, since the first script contains the names of all others.
    rolldownOptions: {
      output: {
        chunkFileNames: nameFile,
        codeSplitting: { groups: startFiles },
      },
    },
  },
  test: {
    include: ['src/**/*.test.ts', 'about/**/*.test.ts', 'service/**/*.test.ts'],
    setupFiles: ['src/ui/style.css', 'src/testing/patience.ts', 'src/testing/emptyDevice.ts'],
    // Long, since a busy machine is slow and that isn't a fault.
    testTimeout: 30_000,
    // `npm test` lists tests that needed their second try, so that their cause is looked for.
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
          // A fake microphone that beeps, with the permission granted.
          args: ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'],
          // Not the context's `timezoneId`, which tests couldn't change.
          env: { ...process.env, TZ: 'Europe/Moscow' },
        },
        contextOptions: { locale: 'ru-RU' },
      }),
      instances: [{ browser: 'chromium' }],
    },
  },
})
