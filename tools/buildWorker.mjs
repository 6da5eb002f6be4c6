import { fileURLToPath } from 'node:url'

import { build } from 'vite'

const sources = fileURLToPath(new URL('../src/', import.meta.url))

/**
 * Bundles a worker and all that it imports into one classic script: browsers differ in whether a service
 * worker can be a module.
 * @param {string} source its file, below `src`
 * @param {string} mode
 * @param {Record<string, string>} constants what the build knows, as `define` takes it
 */
export async function buildWorker(source, mode, constants = {}) {
  const result = await build({
    configFile: false,
    mode,
    publicDir: false,
    logLevel: 'warn',
    resolve: { alias: { '@': sources } },
    define: constants,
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
 * Serves a worker at its address: built beside the application, and from its sources in development.
 * @param {string} address
 * @param {string} source its file, below `src`
 * @returns {import('vite').Plugin}
 */
export function addWorker(address, source) {
  let mode = 'production'
  return {
    name: `add-worker:${address}`,
    configResolved(config) {
      mode = config.mode
    },
    configureServer({ middlewares }) {
      middlewares.use(address, (_request, response, next) => {
        buildWorker(source, mode).then(
          (code) => response.setHeader('Content-Type', 'text/javascript').end(code),
          next,
        )
      })
    },
    async generateBundle() {
      const code = await buildWorker(source, mode)
      this.emitFile({ type: 'asset', fileName: address.slice(1), source: code })
    },
  }
}
