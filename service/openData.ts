/*
 * Prepares the data folder at start-up, opens the database in it and hands over former files
 * before the store is created. Obstacles that the operator can deal with end the process with a
 * message, and other errors are thrown on.
 */
import { accessSync, constants, mkdirSync } from 'node:fs'

import type { Database } from 'libsql'

import { leave } from '../tools/leave.mjs'
import { openDatabase } from './database'
import { takeOverFiles } from './formerFiles'
import { Store, type Seeds } from './store'

/** Undefined for unexpected errors, which are bugs. */
function describeObstacle(error: unknown): string | undefined {
  // `Object` allows the destructuring even if null or undefined was thrown.
  const { code, message } = Object(error)
  if (code === 'SQLITE_BUSY') return 'is in use by another process'
  if (error instanceof SyntaxError || /NOTADB|CORRUPT/.test(code))
    return `can't be read (${message})`
  return code === undefined ? undefined : `can't be written (${message})`
}

/** Opens the data folder. If it can't be used, prints the reason and ends the process. */
export function openData(folder: string, seeds: Seeds): { database: Database; store: Store } {
  try {
    mkdirSync(folder, { recursive: true })
    // `mkdirSync` also succeeds for an existing folder that is read-only, so write access is
    // checked separately.
    accessSync(folder, constants.W_OK)
    const database = openDatabase(folder)
    takeOverFiles(folder, database)
    return { database, store: new Store(database, seeds) }
  } catch (error) {
    const obstacle = describeObstacle(error)
    if (obstacle === undefined) throw error
    return leave(`The data folder ${folder} ${obstacle}: name another one in DATA_DIR.`)
  }
}
