import { delMany, get, keys } from './keyValues'
import { QUERIES_PREFIX, readStored } from './queryPersistence'
import { RECORDS_PREFIX } from './storedLists'

/** Removes single records of large answers whose answer is gone or no longer contains them. */
async function sweepRecords(): Promise<void> {
  const answers = new Map<string, string | undefined>()
  const isOrphan = async (key: string): Promise<boolean> => {
    const [, id = ''] = key.split(':')
    const answerKey = key.slice(`${RECORDS_PREFIX}:${id}:`.length)
    if (!answers.has(answerKey)) answers.set(answerKey, await get<string>(answerKey))
    return !answers.get(answerKey)?.includes(JSON.stringify(id))
  }
  const orphans: string[] = []
  for (const key of await keys()) {
    // oxlint-disable-next-line no-await-in-loop -- most are of one answer, which is read once
    if (key.startsWith(`${RECORDS_PREFIX}:`) && (await isOrphan(key))) orphans.push(key)
  }
  await delMany(orphans)
}

/** Removes expired answers of everybody who has ever signed in on this device. */
export async function sweepStoredQueries(): Promise<void> {
  for (const key of await keys()) {
    // oxlint-disable-next-line no-await-in-loop -- reading all at once would block the page
    if (key.startsWith(`${QUERIES_PREFIX}-`)) await readStored(key)
  }
  await sweepRecords()
}
