/*
 * Reads the page's IndexedDB key-value store from a test. `waitUntilStored` polls `readStored`
 * until at least one key matches, so that a following step can rely on the entry.
 */
import { expect, type Page } from '@playwright/test'

/** The stored answers whose keys contain `key`. */
export const readStored = (page: Page, key: string): Promise<unknown[]> =>
  page.evaluate(
    (part) =>
      new Promise((resolve) => {
        const found: unknown[] = []
        const opening = indexedDB.open('keyval-store')
        opening.addEventListener('success', () => {
          const reading = opening.result.transaction('keyval').objectStore('keyval').openCursor()
          reading.addEventListener('success', () => {
            const cursor = reading.result
            // A null cursor means that no entries remain. Closing the connection here keeps it
            // from blocking a later upgrade or deletion of the database.
            if (!cursor) {
              opening.result.close()
              return resolve(found)
            }
            if (String(cursor.key).includes(part)) found.push(cursor.value)
            cursor.continue()
          })
        })
      }),
    key,
  )

/** Answers are stored on the device a moment after they are shown. */
export const waitUntilStored = (page: Page, key: string): Promise<void> =>
  expect.poll(async () => (await readStored(page, key)).length).toBeGreaterThan(0)
