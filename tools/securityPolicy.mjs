import { createHash } from 'node:crypto'
import { readdir, readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'

import defaults from '../src/core/trustedOrigins.json' with { type: 'json' }

export const POLICY_FILE = 'content-security-policy.txt'

const INLINE_SCRIPT = /(?<=<script(?: type="importmap")?>).*?(?=<\/script>)/gs

const toSource = (/** @type {string} */ script) =>
  `'sha256-${createHash('sha256').update(script).digest('base64')}'`

/**
 * Adds the policy for scripts to a page. A header could be another release's: the import map, and with it
 * its hash, changes with each.
 * @param {string} page
 */
function addScriptPolicy(page) {
  const scripts = page.match(INLINE_SCRIPT) ?? []
  // 'wasm-unsafe-eval' is needed by the barcode reader.
  const sources = ["'self'", "'wasm-unsafe-eval'", ...scripts.map(toSource)].join(' ')
  const policy = `script-src ${sources}; object-src 'none'; base-uri 'none'; form-action 'none'`
  // Before the first script: the policy doesn't apply to what stands above it.
  const meta = `<meta http-equiv="Content-Security-Policy" content="${policy}" />`
  return page.replace('<script', `${meta}<script`)
}

/**
 * @param {Record<string, unknown>} env
 * @param {keyof typeof defaults} name
 */
const readOrigin = (env, name) => new URL(String(env[name] ?? defaults[name])).origin

/**
 * The policy that the server sends: who may frame whom depends on the installation.
 * @param {string} folder
 * @param {Record<string, unknown>} env
 */
const describeFrames = (folder, env) =>
  folder === 'about'
    ? `frame-src 'none'; frame-ancestors 'self' ${readOrigin(env, 'VITE_SITE_EDITOR')}`
    : // The application frames itself for silent sign-ins with the identity server.
      `frame-src 'self' ${readOrigin(env, 'VITE_IDENTITY_SERVER')}; frame-ancestors 'self'`

/**
 * Adds the policy for scripts to the pages of a folder in the build, and writes the policy that the server
 * sends with them to a file.
 * @param {'' | 'about'} folder
 * @returns {import('vite').Plugin}
 */
export const writeSecurityPolicy = (folder) => ({
  name: 'write-security-policy',
  apply: 'build',
  writeBundle: {
    order: 'post',
    async handler({ dir = '' }) {
      const place = join(dir, folder)
      const names = (await readdir(place)).filter((name) => name.endsWith('.html'))
      for (const path of names.map((name) => join(place, name))) {
        await writeFile(path, addScriptPolicy(await readFile(path, 'utf8')))
      }
      await writeFile(join(place, POLICY_FILE), describeFrames(folder, this.environment.config.env))
    },
  },
})
