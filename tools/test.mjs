import { spawnSync } from 'node:child_process'

import { findChromium, findHeadlessShell } from './chromium.mjs'
import { installPackages, runTool } from './prepare.mjs'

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

installPackages()
ensureBrowser()
runTool('vue-tsc/bin/vue-tsc.js')
runTool('oxlint/bin/oxlint')
runTool('oxfmt/bin/oxfmt', '--check')
runTool('vitest/vitest.mjs', 'run')
runTool('vite/bin/vite.js', 'build')
runTool('@playwright/test/cli.js', 'test')
