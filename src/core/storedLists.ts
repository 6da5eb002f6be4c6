import type { PersistedQuery } from '@tanstack/query-persist-client-core'

import { inSlices } from './inSlices'
import { inTurn } from './inTurn'
import { isRecord } from './isRecord'
import { getMany, setMany } from './keyValues'

/** Names the list in a large answer whose records are stored one by one. */
export interface LongList {
  name: string
  /** The field with the record's id. */
  id: string
}

declare module '@tanstack/vue-query' {
  interface Register {
    /** Set for large answers, so that a change stores only the changed records. */
    queryMeta: { longList?: LongList }
  }
}

export const RECORDS_PREFIX = 'palvano-record'

/**
 * Marks answers whose records are stored one by one. Earlier releases can't read these, and discard answers
 * with a `buster` unknown to them.
 */
const BUSTER = 'records'

const encoder = new TextEncoder()
const decoder = new TextDecoder()

/** Records in memory whose stored copies are up to date. */
const kept = new WeakSet<object>()

const readRecords = ({ state }: PersistedQuery, name: string): unknown[] => {
  const records: unknown = isRecord(state.data) ? state.data[name] : undefined
  return Array.isArray(records) ? records : []
}

const replaceRecords = (
  answer: PersistedQuery,
  { name, buster, records }: { name: string; buster: string; records: unknown[] },
): PersistedQuery => ({
  ...answer,
  buster,
  state: {
    ...answer.state,
    data: { ...(isRecord(answer.state.data) && answer.state.data), [name]: records },
  },
})

const toKey = (answerKey: string, id: unknown) => `${RECORDS_PREFIX}:${String(id)}:${answerKey}`

/** Runs one at a time, so that an earlier state never overwrites a later one. */
const storeRecords = inTurn(
  async (answerKey: string, { name, id }: LongList, answer: PersistedQuery): Promise<string> => {
    const records = readRecords(answer, name).filter(isRecord)
    const news = records.filter((record) => !kept.has(record))
    const entries: [string, unknown][] = []
    for await (const record of inSlices(news)) {
      entries.push([toKey(answerKey, record[id]), encoder.encode(JSON.stringify(record))])
    }
    await setMany(entries)
    for (const record of news) kept.add(record)
    const ids = records.map((record) => record[id])
    return JSON.stringify(replaceRecords(answer, { name, buster: BUSTER, records: ids }))
  },
)

async function restoreRecords(
  answerKey: string,
  { name }: LongList,
  text: string,
): Promise<PersistedQuery> {
  const answer: PersistedQuery = JSON.parse(text)
  if (answer.buster !== BUSTER) return answer // stored whole by an earlier release
  const ids = readRecords(answer, name)
  const stored = await getMany<Uint8Array>(ids.map((id) => toKey(answerKey, id)))
  const records: object[] = []
  for await (const record of inSlices(stored)) {
    if (record) records.push(JSON.parse(decoder.decode(record)))
  }
  for (const record of records) kept.add(record)
  return replaceRecords(answer, { name, buster: '', records })
}

/** Persister options that store the records of the list separately. */
export const byRecord = (answerKey: string, list: LongList) => ({
  serialize: (answer: PersistedQuery) => storeRecords(answerKey, list, answer),
  deserialize: (text: string) => restoreRecords(answerKey, list, text),
})
