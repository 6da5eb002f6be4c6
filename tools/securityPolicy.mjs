import { createHash } from 'node:crypto'
import { readdir, readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'

export const POLICY_FILE = 'content-security-policy.txt'

const INLINE_SCRIPT = /(?<=<script(?: type="importmap")?>).*?(?=<\/script>)/gs

const toSource = (/** @type {string} */ script) =>
  `'sha256-${createHash('sha256').update(script).digest('base64')}'`

/**
 * Lies beside the built pages, for the server to send with each of them.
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
      // Barcodes are read by WebAssembly, which counts as script.
      const sources = ["'self'", "'wasm-unsafe-eval'", ...new Set(scripts.map(toSource))]
      await writeFile(
        join(dir, POLICY_FILE),
        `script-src ${sources.join(' ')}; frame-ancestors 'self'`,
      )
    },
  },
}
