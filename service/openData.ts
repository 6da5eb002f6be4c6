import { accessSync, constants, mkdirSync } from 'node:fs'

import type { Database } from 'libsql'

import { leave } from '../tools/leave.mjs'
import { openDatabase } from './database'
import { takeOverFiles } from './formerFiles'
import { Store, type Seeds } from './store'

/** Undefined when the fault is the program's own. */
function describeObstacle(error: unknown): string | undefined {
  const { code, message } = Object(error)
  if (code === 'SQLITE_BUSY') return 'is in use by another process'
  if (error instanceof SyntaxError || /NOTADB|CORRUPT/.test(code))
    return `can't be read (${message})`
  return code === undefined ? undefined : `can't be written (${message})`
}

/** Opens what is kept in the data folder, or ends the process with a sentence that says why not. */
export function openData(folder: string, seeds: Seeds): { database: Database; store: Store } {
  try {
    mkdirSync(folder, { recursive: true })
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
