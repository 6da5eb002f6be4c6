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
 * The same without a window to draw round its pages, which takes a third of the work. It knows no
 * pushes and keeps no screen on.
 */
export const findHeadlessShell = () =>
  process.env.CHROMIUM || findProgram(['chromium-headless-shell']) || findChromium()
