import { mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { brotliCompressSync } from 'node:zlib'

import { runTool } from '../prepare.mjs'

/** The largest permitted download in kilobytes for a device that has the previous release. */
const LIMIT = 50
/** Files that change with every release. */
const ALWAYS = ['index.html', 'sw.js', 'release.json']

const listScripts = (/** @type {string} */ folder) =>
  readdirSync(join(folder, 'assets')).map((name) => join('assets', name))

/**
 * Builds the application again with a changed word on one page and sums the sizes of all changed files.
 * @param {string} built
 */
export function measureRelease(built) {
  const folder = mkdtempSync(join(tmpdir(), 'palvano-release-'))
  process.env.VITE_LEGAL_EDITION_DATE = '2 декабря 2026 г.'
  runTool('vite/bin/vite.js', 'build', '--logLevel=warn', `--outDir=${folder}`, '--emptyOutDir')
  delete process.env.VITE_LEGAL_EDITION_DATE
  const kept = new Set(listScripts(built))
  const fetched = [...ALWAYS, ...listScripts(folder).filter((name) => !kept.has(name))]
  const sizes = fetched.map((name) => brotliCompressSync(readFileSync(join(folder, name))).length)
  rmSync(folder, { recursive: true })
  const kilobytes = sizes.reduce((sum, size) => sum + size, 0) / 1024
  console.info(`A release that changes one page costs a device ${kilobytes.toFixed(0)} KB.`)
  if (kilobytes <= LIMIT) return
  console.error(`That is more than ${LIMIT} KB.`)
  process.exitCode = 1
}
