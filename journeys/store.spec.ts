/*
 * Tests the store against a real database in each test's own output folder. Rows live in the
 * weighings table in memory, and write changes them inside a transaction of the store. readStored
 * then reads the database afresh, so comparing it with weighings.all() shows whether memory and
 * disk agree, in content and in order.
 */
import { mkdir, writeFile } from 'node:fs/promises'
import { join } from 'node:path'

import { expect, test as base } from '@playwright/test'
import type { Database } from 'libsql'

import { openDatabase } from '../service/database'
import { takeOverFiles } from '../service/formerFiles'
import { Store, table } from '../service/store'
import { StoredRows } from '../service/storedRows'

interface Weighing {
  id: string
  kilograms: number
}

const weighings = table<Weighing>('weighings')
/**
 * Gives may 70, june 71 and july 72 kilograms.
 */
const SEEDS = ['may', 'june', 'july'].map((id, index) => ({ id, kilograms: 70 + index }))
const seeds = {
  today: () => '2026-08-01',
  seed: () => SEEDS.forEach((row) => weighings.put(row)),
  goOn: () => undefined,
}

const test = base.extend<{ folder: string; database: Database }>({
  async folder({}, use, { outputDir }) {
    await mkdir(outputDir, { recursive: true })
    await use(outputDir)
  },
  database: ({ folder }, use) => use(openDatabase(folder)),
})

/** The rows that a new start would read. */
const readStored = (database: Database) =>
  [...new StoredRows(database).read()].map(([, , row]) => row)

const write = (store: Store, work: () => void) =>
  store.transaction(async () => {
    work()
    return true
  })

test('after a reset the seeds are stored as they were, with what was written since', async ({
  database,
}) => {
  const store = new Store(database, seeds)
  await write(store, () => {
    weighings.remove('july')
    weighings.put({ id: 'august', kilograms: 80 })
    weighings.update('may', { kilograms: 81 })
  })
  await write(store, () => {
    weighings.remove('june')
    weighings.put({ id: 'june', kilograms: 82 })
  })
  expect(readStored(database)).toEqual(weighings.all())
  // An update keeps a row's place, while a row removed and put again goes to the end: may stays
  // first, and june now follows august.
  expect(weighings.all().map(({ id }) => id)).toEqual(['may', 'august', 'june'])

  store.reset()
  expect(weighings.all()).toEqual(SEEDS)
  const september = { id: 'september', kilograms: 83 }
  await write(store, () => void weighings.put(september))
  // The earlier changes must not return: neither august nor the 81 kilograms of may, just the
  // three seeds and the new row.
  expect(readStored(database)).toEqual([...SEEDS, september])
})

test('a disk that is full for a moment takes back one write, and no other', async ({
  database,
}) => {
  const store = new Store(database, seeds)
  await write(store, () => void weighings.update('may', { kilograms: 90 }))
  const before = weighings.all()

  // SQLite won't set this limit below the present size, so the stored rows stay readable but the
  // file can't grow. The row of 100,000 characters needs more pages and fails as full.
  database.pragma('max_page_count = 1')
  const long = { id: 'x'.repeat(100_000), kilograms: 91 }
  await expect(write(store, () => void weighings.put(long))).rejects.toThrow('full')
  // The failed row must leave memory as well as disk, or the two would differ until the next
  // start.
  expect(weighings.all()).toEqual(before)
  expect(readStored(database)).toEqual(before)

  database.pragma('max_page_count = 1000000')
  await write(store, () => void weighings.put(long))
  expect(readStored(database)).toEqual([...before, long])
})

test('a data folder from before the database is taken over, with half a line in it', async ({
  folder,
  database,
}) => {
  const snapshot = { seededOn: '2026-07-31', changed: false, tables: { weighings: SEEDS } }
  await writeFile(join(folder, 'data.json'), JSON.stringify(snapshot))
  const commits = [
    [['weighings', 'may', null]],
    [['weighings', 'june', { id: 'june', kilograms: 95 }]],
  ].map((commit) => `${JSON.stringify(commit)}\n`)
  // join puts the broken piece between the commits, so it has no line end and runs straight into
  // the june commit. That commit must still count, while the piece itself changes nothing: may is
  // gone, june weighs 95 and july keeps its 72.
  await writeFile(join(folder, 'journal.ndjson'), commits.join('[["weighings","july",{"id":"ju'))

  takeOverFiles(folder, database)
  const [, , july] = SEEDS
  const expected = [{ id: 'june', kilograms: 95 }, july]
  expect(readStored(database)).toEqual(expected)
  // Taking over a second time must neither double the rows nor bring back may.
  takeOverFiles(folder, database)
  expect(readStored(database)).toEqual(expected)
})
