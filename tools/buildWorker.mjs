import { fileURLToPath } from 'node:url'

import { build } from 'vite'

const sources = fileURLToPath(new URL('../src/', import.meta.url))

/**
 * Bundles a worker and all that it imports into one classic script: not every browser takes a module
 * as a service worker.
 * @param {string} source its file, below `src`
 * @param {string} mode
 */
export async function buildWorker(source, mode) {
  const result = await build({
    configFile: false,
    mode,
    publicDir: false,
    logLevel: 'warn',
    resolve: { alias: { '@': sources } },
    build: {
      target: 'es2022',
      write: false,
      rolldownOptions: { input: sources + source, output: { format: 'iife' } },
    },
  })
  const [script] = [result].flat().flatMap((part) => ('output' in part ? part.output : []))
  if (script?.type !== 'chunk') throw new Error(`${source} is no script`)
  return script.code
}

/**
 * Builds a worker anew for each request, so that the browser finds the latest sources.
 * @param {import('vite').ViteDevServer} server
 * @param {string} address
 * @param {string} source its file, below `src`
 */
export function serveWorker({ middlewares, config }, address, source) {
  middlewares.use(address, (_request, response, next) => {
    buildWorker(source, config.mode).then(
      (code) => response.setHeader('Content-Type', 'text/javascript').end(code),
      next,
    )
  })
}

/**
 * Serves a worker at its address: built beside the application, and from its sources in development.
 * @param {string} address
 * @param {string} source its file, below `src`
 * @returns {import('vite').Plugin}
 */
export const addWorker = (address, source) => ({
  name: `add-worker:${address}`,
  configureServer: (server) => serveWorker(server, address, source),
  async generateBundle() {
    const code = await buildWorker(source, this.environment.config.mode)
    this.emitFile({ type: 'asset', fileName: address.slice(1), source: code })
  },
})
