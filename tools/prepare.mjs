import { spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { accessSync, constants, readFileSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'
import { fileURLToPath } from 'node:url'

import { inTurn } from './inTurn.mjs'
import { leave } from './leave.mjs'

export const root = dirname(dirname(fileURLToPath(import.meta.url)))

const INSTALLED = `${root}/node_modules/.palvano-lock`
/** With the tools for the build, which npm leaves out where NODE_ENV is "production". */
const INSTALL = ['ci', '--include=dev', '--no-audit', '--no-fund', '--loglevel=error']

/**
 * Runs a command and ends the process if it fails.
 * @param {string} command
 * @param {string[]} parameters
 */
export function run(command, parameters) {
  const isWindows = process.platform === 'win32'
  const { status, error } = spawnSync(command, parameters, {
    cwd: root,
    stdio: 'inherit',
    shell: isWindows && command === 'npm',
  })
  if (error) console.error(error.message)
  if (status !== 0) process.exit(status ?? 1)
}

/**
 * Runs a tool from the project's node_modules.
 * @param {string} script
 * @param {string[]} parameters
 */
export function runTool(script, ...parameters) {
  run(process.execPath, [`${root}/node_modules/${script}`, ...parameters])
}

function readInstalled() {
  try {
    return readFileSync(INSTALLED, 'utf8')
  } catch {
    return ''
  }
}

function installIfNeeded() {
  const lock = createHash('sha256')
    .update(readFileSync(`${root}/package-lock.json`))
    .update(INSTALL.join())
    .digest('hex')
  if (readInstalled() === lock) return
  run('npm', INSTALL)
  writeFileSync(INSTALLED, lock)
}

/** Installs the packages if they are missing or differ from the lock file. */
export async function installPackages() {
  try {
    accessSync(root, constants.W_OK)
  } catch (error) {
    leave(`Packages and builds need a folder that can be written (${Object(error).message}).`)
  }
  await inTurn(installIfNeeded)
}
