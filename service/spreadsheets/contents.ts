import { Worker } from 'node:worker_threads'

import type { AttachmentContent } from '@/domain/attachment'

import { findFile } from '../storage/files'

const LONGEST_TIME = 20_000
const MOST_MEGABYTES = 768
const KEPT_FILES = 8

const PROTECTED = 'Файл защищён паролем. Снимите защиту и загрузите его ещё раз.'
const UNREADABLE = 'Файл не удалось прочитать: он повреждён, слишком большой, или это не таблица.'

/** Parses in a separate thread, which can be ended if a hostile file takes too much time or memory. */
function parseInWorker(path: string): Promise<AttachmentContent> {
  return new Promise((resolve) => {
    const worker = new Worker(new URL('./worker.mjs', import.meta.url), {
      workerData: path,
      resourceLimits: { maxOldGenerationSizeMb: MOST_MEGABYTES },
    })
    const fail = (warning: string) => resolve({ sheets: [], warning })
    const timer = setTimeout(() => void worker.terminate(), LONGEST_TIME)
    worker.once('message', resolve)
    worker.once('error', ({ message }) => {
      console.warn(`A spreadsheet can't be read: ${message}`)
      fail(message.includes('password') ? PROTECTED : UNREADABLE)
    })
    worker.once('exit', () => {
      clearTimeout(timer)
      fail(UNREADABLE)
    })
  })
}

/** A cache by storage key, least recently used first. Stored files never change. */
const contents = new Map<string, Promise<AttachmentContent>>()

/** The file's content. If it can't be read, `warning` says why. */
export function readSpreadsheet(storageKey: string): Promise<AttachmentContent> {
  const content = contents.get(storageKey) ?? parseInWorker(findFile(storageKey) ?? storageKey)
  contents.delete(storageKey)
  contents.set(storageKey, content)
  const [oldest = ''] = contents.keys()
  if (contents.size > KEPT_FILES) contents.delete(oldest)
  return content
}
