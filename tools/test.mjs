import { spawn, spawnSync } from 'node:child_process'
import { once } from 'node:events'

import { findChromium, findHeadlessShell } from './chromium.mjs'
import { installPackages, root, runTool } from './prepare.mjs'

/** @param {string[]} parameters */
const apt = (...parameters) => spawnSync('apt-get', parameters, { stdio: 'inherit' })

function installBrowsers() {
  if (process.getuid?.() !== 0 || apt('update', '-qq').status !== 0) return
  for (const name of ['chromium', 'chromium-headless-shell']) {
    apt('install', '-qq', '--yes', '--no-install-recommends', name)
  }
}

function ensureBrowser() {
  if (process.env.CHROMIUM) return
  if (findHeadlessShell() === findChromium()) installBrowsers()
  if (findChromium()) return
  console.error('The tests need Chromium: install it, or name its program in CHROMIUM.')
  process.exit(1)
}

/**
 * Runs tools beside each other and leaves with the first failure. Only the first tool speaks at once:
 * what the others say comes in one piece for each.
 * @param {[script: string, ...parameters: string[]][]} tools
 */
async function runTogether(...tools) {
  const children = tools.map(([script, ...parameters], index) =>
    spawn(process.execPath, [`${root}/node_modules/${script}`, ...parameters], {
      cwd: root,
      stdio: index === 0 ? 'inherit' : ['ignore', 'pipe', 'pipe'],
    }),
  )
  let isEnding = false
  const results = await Promise.all(
    children.map(async (child) => {
      /** @type {Buffer[]} */
      const output = []
      for (const stream of [child.stdout, child.stderr]) {
        stream?.on('data', (/** @type {Buffer} */ chunk) => output.push(chunk))
      }
      const [status] = await once(child, 'close')
      const hasFailed = status !== 0 && !isEnding
      if (hasFailed) {
        isEnding = true
        for (const other of children) other.kill()
      }
      return { output, status, hasFailed }
    }),
  )
  const failure = results.find(({ hasFailed }) => hasFailed)
  for (const { output } of failure ? [failure] : results)
    process.stdout.write(Buffer.concat(output))
  if (failure) process.exit(failure.status ?? 1)
}

installPackages()
ensureBrowser()
// The tests in the browser leave some cores to the others.
await runTogether(
  ['vitest/vitest.mjs', 'run'],
  ['vue-tsc/bin/vue-tsc.js'],
  ['oxlint/bin/oxlint'],
  ['oxfmt/bin/oxfmt', '--check'],
  ['vite/bin/vite.js', 'build'],
)
runTool('@playwright/test/cli.js', 'test')
