import tailwindcss from '@tailwindcss/vite'
import vue from '@vitejs/plugin-vue'
import { build, createServer, normalizePath } from 'vite'

import { addScript } from './buildScript.mjs'
import { notePackages } from './licenses.mjs'
import { root } from './prepare.mjs'
import { writeSecurityPolicy } from './securityPolicy.mjs'

const HOST_PAGE = normalizePath(`${root}/about/index.html`)
const PLACE = '<div id="root">'

/** @param {string} mode */
const describe = (mode) => ({
  configFile: /** @type {const} */ (false),
  root,
  mode,
  logLevel: /** @type {const} */ ('warn'),
  resolve: { alias: { '@': `${root}/src` } },
})

// transformAssetUrls: false, since picture URLs are final paths.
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
 * Renders the page at build time, so that it can be read before or without its scripts.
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

const parts = [
  drawAhead(),
  addScript('/about/theme.js', 'about/theme.ts'),
  addScript('/about/beacon.js', 'about/beacon/index.ts'),
]

/**
 * Builds the public page separately, with all files below "/about/": in a common build, the application's
 * first script would be split for it. The service worker doesn't store this page.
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
          plugins: [
            components(),
            tailwindcss(),
            writeSecurityPolicy('about'),
            notePackages(),
            ...parts,
          ],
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
