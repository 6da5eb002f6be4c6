import { existsSync, readFileSync, rmSync } from 'node:fs'
import { join } from 'node:path'

import type { Database } from 'libsql'
import type { AdapterPayload } from 'oidc-provider'

import { IdentityRecords } from './identity/records'
import { StoredRows, type Change, type Row } from './storedRows'

interface Snapshot {
  seededOn: string
  changed: boolean
  tables: Record<string, Row[]>
}

type Session = [key: string, { payload: AdapterPayload; expiresAt: number }]

const readFile = (file: string): string => (existsSync(file) ? readFileSync(file, 'utf8') : '')

/** A full disk may have cut a line short, with the next one appended right behind it. */
function readLine(line: string): Change[] {
  for (const { index } of line.matchAll(/\[\["/g)) {
    try {
      return JSON.parse(line.slice(index)) as Change[]
    } catch {
      // Tries to parse the rest of the line from the next possible beginning.
    }
  }
  return []
}

/** Imports the files of earlier versions: a snapshot, and a journal of later commits. */
export function takeOverFiles(folder: string, database: Database): void {
  const [snapshotFile = '', journalFile = '', sessionsFile = ''] = [
    'data.json',
    'journal.ndjson',
    'identity/records.json',
  ].map((name) => join(folder, name))
  if (!existsSync(snapshotFile)) return

  const { seededOn, changed, tables } = JSON.parse(readFile(snapshotFile)) as Snapshot
  const commits = readFile(journalFile).split('\n').slice(0, -1).flatMap(readLine)
  if (changed || commits.length > 0) {
    const rows = Object.entries(tables).flatMap(([table, rows]) =>
      rows.map((row): Change => [table, row.id, row]),
    )
    new StoredRows(database).saveAll([], [...rows, ...commits], seededOn)
  }
  const records = new IdentityRecords(database)
  for (const [key, { payload, expiresAt }] of JSON.parse(
    readFile(sessionsFile) || '[]',
  ) as Session[]) {
    const [model = '', ...id] = key.split(':')
    records.keep(model, id.join(':'), payload, expiresAt)
  }
  // The snapshot is deleted first: a snapshot without its journal would restore old data.
  for (const file of [snapshotFile, journalFile, sessionsFile]) rmSync(file, { force: true })
}
