import { createHash } from 'node:crypto'
import { readdir, readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'

import defaults from '../src/core/trustedOrigins.json' with { type: 'json' }

export const POLICY_FILE = 'content-security-policy.txt'

const INLINE_SCRIPT = /(?<=<script(?: type="importmap")?>).*?(?=<\/script>)/gs

const toSource = (/** @type {string} */ script) =>
  `'sha256-${createHash('sha256').update(script).digest('base64')}'`

const NOWHERE = "object-src 'none'; base-uri 'none'; form-action 'none'"

/**
 * @param {Record<string, unknown>} env
 * @param {keyof typeof defaults} name
 */
const readOrigin = (env, name) => new URL(String(env[name] ?? defaults[name])).origin

/**
 * Other sites can't frame the application. It frames itself for silent sign-ins with the identity server.
 * @param {string[]} scripts
 * @param {Record<string, unknown>} env
 */
const describePolicy = (scripts, env) =>
  [
    `script-src ${scripts.join(' ')}`,
    NOWHERE,
    `frame-src 'self' ${readOrigin(env, 'VITE_IDENTITY_SERVER')}`,
    "frame-ancestors 'self'",
  ].join('; ')

/** @param {Record<string, unknown>} env */
export const describeAboutPolicy = (env) =>
  [
    "script-src 'self'",
    NOWHERE,
    "frame-src 'none'",
    `frame-ancestors 'self' ${readOrigin(env, 'VITE_SITE_EDITOR')}`,
  ].join('; ')

/**
 * Writes the policy to a file in the build; the server sends it with each page.
 * @type {import('vite').Plugin}
 */
export const writeSecurityPolicy = {
  name: 'write-security-policy',
  apply: 'build',
  writeBundle: {
    order: 'post',
    async handler({ dir = '' }) {
      const names = (await readdir(dir)).filter((name) => name.endsWith('.html'))
      const pages = await Promise.all(names.map((name) => readFile(join(dir, name), 'utf8')))
      const scripts = pages.flatMap((page) => page.match(INLINE_SCRIPT) ?? [])
      // 'wasm-unsafe-eval' is needed by the barcode reader.
      const sources = ["'self'", "'wasm-unsafe-eval'", ...new Set(scripts.map(toSource))]
      const policy = describePolicy(sources, this.environment.config.env)
      await writeFile(join(dir, POLICY_FILE), policy)
    },
  },
}
