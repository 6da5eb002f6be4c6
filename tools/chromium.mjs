import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'

const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable']

/** @param {string[]} names */
export function findProgram(names) {
  const folders = (process.env.PATH ?? '').split(delimiter)
  return names.flatMap((name) => folders.map((folder) => join(folder, name))).find(existsSync)
}

/** The browser for tests: the one named by CHROMIUM, else the first on PATH. */
export const findChromium = () => process.env.CHROMIUM || findProgram(NAMES)

/**
 * Chromium without a window, which needs a third less processor time. It supports neither pushes nor the
 * Wake Lock API.
 */
export const findHeadlessShell = () =>
  process.env.CHROMIUM || findProgram(['chromium-headless-shell']) || findChromium()
