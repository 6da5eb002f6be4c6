/*
 * Builds another release, tells the running server to switch to it, and watches how pages that are
 * already open move over. The first test lets a page meet the release by navigating. The second
 * keeps three pages of one browser context open, one with an unsaved note, one uploading and one
 * idle, and updates them one after another. Which release a page runs is read from the presence of
 * a script that only the newer one has.
 */
import { readdir, rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'

import type { APIRequestContext, Page } from '@playwright/test'

import { buildFolder } from '../tools/buildFolder.mjs'
import { POLICY_FILE } from '../tools/securityPolicy.mjs'
import { findClient } from './support/answers'
import { buildRelease } from './support/buildRelease'
import { expect, test } from './support/journey'
import { Session } from './support/session'
import { signIn } from './support/signIn'

const TRAINER = 'trainer@palvano.test'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
/** A script that only the later release contains. */
const later = (page: Page) => page.locator('script[src*="/later-"]')

/**
 * Resolves to a function that deletes the built folder. Call it last, when no page needs a file
 * from the release any more.
 */
async function publish(request: APIRequestContext, policy?: string): Promise<() => Promise<void>> {
  const folder = await buildRelease({ isAllNew: true })
  // Written before the switch is requested, so the policy is in the folder when the server takes
  // it over.
  if (policy) await writeFile(join(folder, POLICY_FILE), policy)
  await request.post('/_control/release', { data: { folder } })
  return () => rm(folder, { recursive: true })
}

test('whoever is there when a new release comes gets it with the next section', async ({
  page,
  request,
}) => {
  await signIn(page, TRAINER)
  const remove = await publish(request)
  await page.getByRole('link', { name: 'Программы' }).first().click()
  await expect(page.getByRole('heading', { level: 1, name: 'Программы' })).toBeVisible({
    timeout: 15_000, // missing modules are requested three times
  })
  await expect(later(page)).toHaveCount(1)
  await remove()
})

test.describe('in a browser with workers', () => {
  test.use({ serviceWorkers: 'allow' })

  test('a release comes while a note is being written, a file uploaded, and a page just open', async ({
    page: writing,
    context,
    request,
    isMobile,
  }) => {
    test.skip(!isMobile, 'the phone has less room for what is offered')
    test.slow() // it builds the application, and installs it twice
    const client = await findClient(await Session.start(request, TRAINER), {
      searchTerm: 'Соколова',
    })
    await signIn(writing, TRAINER)
    // The controller is null until a service worker has taken charge of the page. The later steps
    // depend on the worker, so nothing else is opened before that.
    await writing.waitForFunction(() => navigator.serviceWorker.controller)
    await writing.goto(`/clients/${client}/program`)
    await button(writing, 'Заметка тренера').first().click()
    const note = writing.getByRole('textbox', { name: 'Заметка тренера' })
    // Left unsaved on purpose: this is what holds back the update of this page near the end.
    await note.fill('Локти мягкие')

    const uploading = await context.newPage()
    await uploading.goto(`/clients/${client}/history`)
    await button(uploading, 'Загрузить файл').first().click()
    const form = uploading.getByRole('dialog', { name: 'Загрузить файл' })
    const file = {
      name: 'Вес.csv',
      mimeType: 'text/csv',
      buffer: Buffer.from('Дата;Вес\n1 мая;80'),
    }
    await form.locator('input[type="file"]').setInputFiles(file)

    const idle = await context.newPage()
    await idle.goto('/exercises')
    await expect(idle.getByRole('heading', { level: 1 })).toBeVisible()

    // A server's policy for scripts, perhaps of another release, must not be kept with the pages.
    const remove = await publish(request, "script-src 'self'")
    // Storage is slowed by five seconds so that the upload is still under way when the release is
    // noticed.
    await request.post('/_control/faults', { data: { path: '/_storage/*', delayMs: 5000 } })
    await button(uploading, 'Сохранить').click()
    // Stands in for a return to the tab, so that the page needn't really be hidden and shown.
    await idle.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
    await expect(idle.getByText('Доступна новая версия Palvano')).toBeVisible({ timeout: 60_000 })
    // A service worker that is still fetching a file can't be replaced, and other pages have to wait.
    const large = (await readdir(join(buildFolder, 'assets'))).find((name) =>
      name.endsWith('.wasm'),
    )
    await request.post('/_control/faults', { data: { path: `/assets/${large}`, delayMs: 2000 } })
    // `void` makes the callback return nothing, so `evaluate` resolves at once. If it waited for
    // the fetch, the two-second delay would be over before the update is clicked.
    await writing.evaluate((name) => void fetch(`/assets/${name}`), large)
    await button(idle, 'Обновить').click()
    await expect(later(idle)).toHaveCount(1, { timeout: 60_000 })
    await expect(idle).toHaveURL('/exercises')

    // Other pages continue with the old release, also on pages that weren't opened before.
    await uploading.bringToFront()
    // The dialog closes only now, which shows that updating the idle page didn't break the upload.
    // "Вес.csv" is then listed without its extension.
    await expect(form).toBeHidden()
    await expect(uploading.getByRole('link', { name: 'Вес', exact: true })).toBeVisible()
    await uploading.getByRole('link', { name: 'Программы' }).first().click()
    await expect(uploading).toHaveURL('/programs')
    await expect(uploading.getByRole('heading', { level: 1, name: 'Программы' })).toBeVisible()
    // A count of zero would also hold on a page that is still loading, so the heading is awaited
    // first.
    await expect(later(uploading)).toHaveCount(0)
    await button(uploading, 'Обновить').click()
    await expect(later(uploading)).toHaveCount(1)

    await writing.bringToFront()
    await button(writing, 'Обновить').click()
    // With an unsaved note the update is declined and the text stays in the field.
    await expect(writing.getByText('Сначала сохраните изменения')).toBeVisible()
    await expect(note).toHaveValue('Локти мягкие')
    await button(writing, 'Сохранить').click()
    // Waits for the editor to close before asking again, as the update is held back until the note
    // is saved.
    await expect(note).toBeHidden()
    await button(writing, 'Обновить').click()
    await expect(later(writing)).toHaveCount(1)
    await expect(writing.getByText('Локти мягкие')).toBeVisible()
    await remove()
  })
})
