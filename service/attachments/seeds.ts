/*
 * Fills the attachments table with sample spreadsheets of the seeded clients. Each entry names a
 * file in the seed folder, from which the type, size and id are derived, and its age in days is
 * counted back from the given `today`.
 */
import { statSync } from 'node:fs'
import { join } from 'node:path'

import { addDays } from '../dates'
import { idFor } from '../ids'
import { clientId } from '../seeds/person'
import { SEED_FILES } from '../storage/files'
import { uploadRules } from '../storage/rules'
import { attachments } from './attachments'

/**
 * `file` must end in a lower-case extension, by which the type is found. `originalFileName` is
 * just shown, so it may be `ПОДВОДКА.XLS`.
 */
interface TableSeed {
  client: string
  file: `${string}.${'xlsx' | 'xls' | 'csv'}`
  originalFileName: string
  title: string
  note?: string
  daysAgo: number
}

/** Tables from the time before the clients used the application. */
const tables: TableSeed[] = [
  {
    client: 'anna',
    file: 'gym.xlsx',
    originalFileName: 'Программа из зала.xlsx',
    title: 'Программа из прошлого зала',
    note: 'По ней Анна занималась до нас. Два листа: низ и верх.',
    daysAgo: 176,
  },
  {
    client: 'anna',
    file: 'girths.csv',
    originalFileName: 'Замеры.csv',
    title: 'Замеры до начала работы',
    daysAgo: 180,
  },
  {
    client: 'evgenia',
    file: 'home.xlsx',
    originalFileName: 'Тренировки дома.xlsx',
    title: 'Тренировки дома',
    note: 'Прислала сама, хочет продолжать в том же духе.',
    daysAgo: 33,
  },
  {
    client: 'dmitry',
    file: 'cycle.xls',
    originalFileName: 'ПОДВОДКА.XLS',
    title: 'Подводка к турниру',
    daysAgo: 90,
  },
  {
    client: 'dmitry',
    file: 'diary.xlsx',
    originalFileName: 'Дневник самоконтроля.xlsx',
    title: 'Вес, шаги и сон до начала работы',
    note: 'Март завёл, но не вёл.',
    daysAgo: 430,
  },
  {
    client: 'dmitry',
    file: 'locked.xlsx',
    originalFileName: 'Анализы.xlsx',
    title: 'Анализы под паролем',
    daysAgo: 300,
  },
]

/**
 * The dot and the end of the name are both compared, so `gym.xlsx` isn't taken for `.xls`,
 * whatever the order of the rules.
 */
function contentTypeOf(file: string): string {
  const types = Object.entries(uploadRules.attachment.extensions)
  return types.find(([, extension]) => file.endsWith(`.${extension}`))?.[0] ?? ''
}

/**
 * Throws if a listed file is missing from the seed folder, since its size is read from disk.
 */
export function seedAttachments(today: string): void {
  // An omitted note becomes null, and `words` is left with the title and original name.
  for (const { client, file, note = null, daysAgo, ...words } of tables) {
    const storageKey = `tables/${file}`
    attachments.put({
      id: idFor('attachment', storageKey),
      clientId: clientId(client),
      storageKey,
      ...words,
      note,
      contentType: contentTypeOf(file),
      sizeBytes: statSync(join(SEED_FILES, storageKey)).size,
      createdOnUtc: `${addDays(today, -daysAgo)}T12:30:00.000Z`,
    })
  }
}
