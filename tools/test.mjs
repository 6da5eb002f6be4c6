import { spawn, spawnSync } from 'node:child_process'
import { once } from 'node:events'

import { findChromium, findHeadlessShell } from './chromium.mjs'
import { otherBrowsers } from './otherBrowsers.mjs'
import { installPackages, root, runTool } from './prepare.mjs'

/** @param {string[]} parameters */
const apt = (...parameters) =>
  spawnSync('apt-get', parameters, { stdio: ['ignore', 'ignore', 'inherit'] })

const findMissing = () => otherBrowsers.filter(({ isThere }) => !isThere())

function installBrowsers() {
  const isComplete = process.env.CHROMIUM || findHeadlessShell() !== findChromium()
  const names = [
    ...(isComplete ? [] : ['chromium', 'chromium-headless-shell']),
    ...findMissing().flatMap(({ packages }) => packages),
  ]
  if (!names.length || process.getuid?.() !== 0 || apt('update', '-qq').status !== 0) return
  console.log(`Installing ${names.join(', ')}`)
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
    process.on('exit', () => console.warn(note)) // at the end, where it isn't overlooked
  }
}

/** @typedef {{ name: string, script: string, parameters?: string[] }} Step */

/** Lines that are printed even if the tool succeeds. */
const SECOND_TRIES = /^Second try: .*$/gm

/**
 * Runs tools in parallel and prints one line for each success. On the first failure prints that tool's whole
 * output and ends the process.
 * @param {Step[]} steps
 */
async function runTogether(...steps) {
  const start = Date.now()
  const children = steps.map(({ script, parameters = [] }) =>
    spawn(process.execPath, [`${root}/node_modules/${script}`, ...parameters], { cwd: root }),
  )
  await Promise.all(
    children.map(async (child, index) => {
      let output = ''
      for (const stream of [child.stdout, child.stderr]) {
        stream.setEncoding('utf8').on('data', (text) => (output += text))
      }
      const [status] = await once(child, 'close')
      const name = steps[index]?.name
      if (status !== 0) {
        for (const other of children) other.kill()
        console.error(`${output}\n✗ ${name}`)
        process.exit(status ?? 1)
      }
      const seconds = Math.round((Date.now() - start) / 1000)
      console.log([`✓ ${name} (${seconds} s)`, ...(output.match(SECOND_TRIES) ?? [])].join('\n'))
    }),
  )
}

process.env.BUILD_FOLDER = 'dist-test'
await installPackages()
ensureBrowsers()
// Run beside the browser tests, which don't use all cores.
await runTogether(
  {
    name: 'Tests',
    script: 'vitest/vitest.mjs',
    parameters: ['run', '--reporter=minimal', '--reporter=./tools/secondTries.mjs'],
  },
  { name: 'Types', script: 'vue-tsc/bin/vue-tsc.js' },
  { name: 'Rules', script: 'oxlint/bin/oxlint' },
  { name: 'Format', script: 'oxfmt/bin/oxfmt', parameters: ['--check'] },
  { name: 'Build', script: 'vite/bin/vite.js', parameters: ['build', '--logLevel=warn'] },
)
runTool('@playwright/test/cli.js', 'test', `--reporter=${process.stdout.isTTY ? 'line' : 'dot'}`)
