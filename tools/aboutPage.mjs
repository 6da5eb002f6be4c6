import tailwindcss from '@tailwindcss/vite'
import vue from '@vitejs/plugin-vue'
import { build, createServer } from 'vite'

import { addScript } from './buildScript.mjs'
import { notePackages } from './licenses.mjs'
import { root } from './prepare.mjs'
import { describeAboutPolicy, POLICY_FILE } from './securityPolicy.mjs'

const HOST_PAGE = `${root}/about/index.html`
const PLACE = '<div id="root">'

/** @param {string} mode */
const describe = (mode) => ({
  configFile: /** @type {const} */ (false),
  root,
  mode,
  logLevel: /** @type {const} */ ('warn'),
  resolve: { alias: { '@': `${root}/src` } },
})

// Addresses of pictures stay as they are written.
const components = () =>
  vue({ features: { optionsAPI: false }, template: { transformAssetUrls: false } })

/** @param {import('vite').ViteDevServer} server */
async function draw(server) {
  /** @type {typeof import('../about/draw.ts')} */
  const { drawPage } = Object(await server.ssrLoadModule('/about/draw.ts'))
  return drawPage()
}

/** @param {string} mode */
async function drawOnce(mode) {
  const server = await createServer({
    ...describe(mode),
    plugins: [components()],
    appType: 'custom',
    server: { middlewareMode: true, ws: false, watch: null },
    optimizeDeps: { noDiscovery: true },
  })
  return draw(server).finally(() => server.close())
}

/**
 * Visitors read the page before its scripts have come, and also when none ever does.
 * @returns {import('vite').Plugin}
 */
function drawAhead() {
  let mode = ''
  return {
    name: 'draw-about-page',
    configResolved: (config) => void (mode = config.mode),
    transformIndexHtml: {
      order: 'post',
      async handler(html, { filename, server }) {
        if (filename !== HOST_PAGE) return html
        const drawing = await (server ? draw(server) : drawOnce(mode))
        return html.replace(PLACE, () => PLACE + drawing)
      },
    },
  }
}

/**
 * For the server to send with the page.
 * @type {import('vite').Plugin}
 */
const addPolicy = {
  name: 'add-about-policy',
  generateBundle() {
    const source = describeAboutPolicy(this.environment.config.env)
    this.emitFile({ type: 'asset', fileName: `about/${POLICY_FILE}`, source })
  },
}

const parts = [
  drawAhead(),
  addScript('/about/theme.js', 'about/theme.ts'),
  addScript('/about/beacon.js', 'about/beacon/index.ts'),
]

/**
 * The public page has a build of its own, with all its files below "/about/": the application's would
 * split its first script for it. It is no part of the release that browsers keep.
 * @type {import('vite').Plugin[]}
 */
export const aboutPage = [
  ...parts.map((plugin) => ({ ...plugin, apply: /** @type {const} */ ('serve') })),
  {
    name: 'build-about-page',
    apply: 'build',
    writeBundle: {
      order: 'post',
      sequential: true,
      async handler({ dir }) {
        await build({
          ...describe(this.environment.config.mode),
          plugins: [components(), tailwindcss(), addPolicy, notePackages(), ...parts],
          build: {
            target: 'es2022',
            outDir: dir,
            assetsDir: 'about/generated',
            emptyOutDir: false,
            copyPublicDir: false,
            modulePreload: { polyfill: false },
            rolldownOptions: { input: HOST_PAGE },
          },
        })
      },
    },
  },
]
