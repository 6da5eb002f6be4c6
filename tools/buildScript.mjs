import { build } from 'vite'

import { notePackages } from './licenses.mjs'
import { root } from './prepare.mjs'

/**
 * Bundles a source with its imports into one classic script: some browsers don't support modules as service
 * workers, and only classic scripts in the head run before the first paint.
 * @param {string} source
 * @param {string} mode
 */
export async function buildScript(source, mode) {
  const result = await build({
    configFile: false,
    root,
    mode,
    publicDir: false,
    logLevel: 'warn',
    plugins: [notePackages()],
    resolve: { alias: { '@': `${root}/src` } },
    build: {
      target: 'es2022',
      write: false,
      rolldownOptions: { input: `${root}/${source}`, output: { format: 'iife' } },
    },
  })
  const [script] = [result].flat().flatMap((part) => ('output' in part ? part.output : []))
  if (script?.type !== 'chunk') throw new Error(`${source} is no script`)
  return script.code
}

/**
 * Builds a script for each request in development, so that the browser gets the latest sources.
 * @param {import('vite').ViteDevServer} server
 * @param {string} address
 * @param {string} source
 */
export function serveScript({ middlewares, config }, address, source) {
  middlewares.use(address, (_request, response, next) => {
    buildScript(source, config.mode).then(
      (code) => response.setHeader('Content-Type', 'text/javascript').end(code),
      next,
    )
  })
}

/**
 * Provides a script under the given path: as a file in the build, from its sources in development.
 * @param {string} address
 * @param {string} source
 * @returns {import('vite').Plugin}
 */
export const addScript = (address, source) => ({
  name: `add-script:${address}`,
  configureServer: (server) => serveScript(server, address, source),
  async generateBundle() {
    const code = await buildScript(source, this.environment.config.mode)
    this.emitFile({ type: 'asset', fileName: address.slice(1), source: code })
  },
})
