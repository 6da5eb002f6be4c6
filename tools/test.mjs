import { spawn, spawnSync } from 'node:child_process'
import { once } from 'node:events'

import { findChromium, findHeadlessShell } from './chromium.mjs'
import { otherBrowsers } from './otherBrowsers.mjs'
import { installPackages, root, runTool } from './prepare.mjs'

/** @param {string[]} parameters */
const apt = (...parameters) => spawnSync('apt-get', parameters, { stdio: 'inherit' })

const findMissing = () => otherBrowsers.filter(({ isThere }) => !isThere())

function installBrowsers() {
  const isComplete = process.env.CHROMIUM || findHeadlessShell() !== findChromium()
  const names = [
    ...(isComplete ? [] : ['chromium', 'chromium-headless-shell']),
    ...findMissing().flatMap(({ packages }) => packages),
  ]
  if (!names.length || process.getuid?.() !== 0 || apt('update', '-qq').status !== 0) return
  for (const name of names) apt('install', '-qq', '--yes', '--no-install-recommends', name)
}

function ensureBrowsers() {
  installBrowsers()
  if (!findChromium()) {
    console.error('The tests need Chromium: install it, or name its program in CHROMIUM.')
    process.exit(1)
  }
  for (const { engine, packages } of findMissing()) {
    const note = `Nothing was played in ${engine}: it needs ${packages.join(', ')}.`
    process.on('exit', () => console.warn(note)) // the last words of a run are read
  }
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

process.env.BUILD_FOLDER = 'dist-test'
installPackages()
ensureBrowsers()
// The tests in the browser leave some cores to the others.
await runTogether(
  ['vitest/vitest.mjs', 'run'],
  ['vue-tsc/bin/vue-tsc.js'],
  ['oxlint/bin/oxlint'],
  ['oxfmt/bin/oxfmt', '--check'],
  ['vite/bin/vite.js', 'build'],
)
runTool('@playwright/test/cli.js', 'test')
