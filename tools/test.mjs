import { spawnSync } from 'node:child_process'

import { findChromium } from './chromium.mjs'
import { installPackages, run, runTool } from './prepare.mjs'

const canInstallBrowser = () =>
  process.getuid?.() === 0 && spawnSync('apt-get', ['--version']).status === 0

function ensureBrowser() {
  if (findChromium()) return
  if (!canInstallBrowser()) {
    console.error('The tests need Chromium: install it, or name its program in CHROMIUM.')
    process.exit(1)
  }
  run('apt-get', ['update', '-qq'])
  run('apt-get', ['install', '-qq', '--yes', '--no-install-recommends', 'chromium'])
}

installPackages()
ensureBrowser()
runTool('vue-tsc/bin/vue-tsc.js')
runTool('oxlint/bin/oxlint')
runTool('oxfmt/bin/oxfmt', '--check')
runTool('vitest/vitest.mjs', 'run')
runTool('vite/bin/vite.js', 'build')
runTool('@playwright/test/cli.js', 'test')
