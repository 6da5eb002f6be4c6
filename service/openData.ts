import { mkdirSync } from 'node:fs'

import type { Database } from 'libsql'

import { leave } from '../tools/leave.mjs'
import { openDatabase } from './database'
import { takeOverFiles } from './formerFiles'

function describeObstacle(error: unknown): string {
  const { code = '', message = '' } = Object(error)
  if (code === 'SQLITE_BUSY') return 'is in use by another process'
  const isUnreadable = error instanceof SyntaxError || /NOTADB|CORRUPT/.test(code)
  return `can't be ${isUnreadable ? 'read' : 'written'} (${message})`
}

/** Opens what is kept in the data folder, or ends the process with a sentence that says why not. */
export function openData(folder: string): Database {
  try {
    mkdirSync(folder, { recursive: true })
    const database = openDatabase(folder)
    takeOverFiles(folder, database)
    return database
  } catch (error) {
    return leave(
      `The data folder ${folder} ${describeObstacle(error)}: DATA_DIR names another one.`,
    )
  }
}
