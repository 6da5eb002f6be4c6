/*
 * Checks what the browser's back button does with dialogs, unsaved input and page changes. Signing
 * in before each test leaves the tab on the start page, and several tests end by going back to "/"
 * in a single step, which proves that closed dialogs have left no extra entries in the history.
 * The small locator helpers are shared by the tests and are resolved afresh at every use.
 */
import type { Page } from '@playwright/test'

import { expect, test } from './support/journey'
import { signIn } from './support/signIn'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const title = (page: Page) => page.getByRole('heading', { name: 'Библиотека упражнений' })
const form = (page: Page) => page.getByRole('dialog', { name: 'Новое упражнение' })
const nameField = (page: Page) => form(page).getByLabel('Название')
const search = (page: Page) => page.getByRole('dialog', { name: 'Поиск' })

async function openSearch(page: Page): Promise<void> {
  // Matches by the end of the attribute, so the button is found whatever precedes "search" in it.
  await page.locator('[data-tour$="search"]').click()
  await expect(search(page)).toBeVisible()
}

test.beforeEach(async ({ page }) => {
  await signIn(page, 'trainer@palvano.test')
})

test('back closes what lies over the page, and asks before typed text is lost', async ({
  page,
}) => {
  await page.goto('/exercises')
  await button(page, 'Добавить').click()
  await nameField(page).fill('Присед с паузой')

  const question = page.getByRole('alertdialog', { name: 'Закрыть без сохранения?' })
  await page.goBack()
  await expect(question).toBeVisible()
  // Going back a second time closes the question alone and counts as staying: the form and its
  // text are still there.
  await page.goBack()
  await expect(question).toBeHidden()
  await expect(nameField(page)).toHaveValue('Присед с паузой')

  // The search leads to another page, so it asks about unsaved input, too.
  await page.keyboard.press('Control+k')
  await button(page, 'Перейти к клиентам').click()
  await button(page, 'Вернуться').click()
  await expect(page).toHaveURL('/exercises')
  await expect(nameField(page)).toHaveValue('Присед с паузой')

  await page.goBack()
  await question.getByRole('button', { name: 'Закрыть' }).click()
  await expect(form(page)).toBeHidden()
  await expect(title(page)).toBeVisible()
  // The form, the search and the question were all opened on this page, yet one step back must
  // reach the start page.
  await page.goBack()
  await expect(page).toHaveURL('/')
})

test('pages follow upon pages, whatever was open between them', async ({ page }) => {
  // Starts on the page where signing in ended. The search opened here leads to the exercises, and
  // stepping back from there must go straight to "/" without showing the search again.
  await openSearch(page)
  await button(page, 'Перейти к упражнениям').click()
  await expect(title(page)).toBeVisible()
  await openSearch(page)
  await page.goBack()
  await expect(search(page)).toBeHidden()
  await expect(page).toHaveURL('/exercises')

  await page.goBack()
  await expect(page).toHaveURL('/')
  await page.goForward()
  await expect(title(page)).toBeVisible()
})

test('whoever is asked on the way back and stays is where they were', async ({ page }) => {
  await page.goto('/questionnaires') // without a page before it in the tab's history
  await button(page, 'Создать анкету').click()
  const name = page.getByRole('textbox', { name: 'Название анкеты' })
  await name.fill('Сон')
  await page.goBack()
  await button(page, 'Продолжить редактирование').click()
  // The browser has already started to go back when the question appears, so staying must leave
  // the address of the new questionnaire in place.
  await expect(page).toHaveURL('/questionnaires/new')
  await expect(name).toHaveValue('Сон')
  await page.goBack()
  await button(page, 'Выйти без сохранения').click()
  await expect(page).toHaveURL('/questionnaires')
})

test('a reload leaves nothing behind of what was open', async ({ page }) => {
  // As after an hour's sleep of the device, which the clock of `performance` leaves out.
  await page.addInitScript(() => {
    const now = Date.now
    Date.now = () => now() + 3_600_000
  })
  await page.goto('/exercises')
  await button(page, 'Добавить').click()
  await expect(form(page)).toBeVisible()
  await page.reload()
  await expect(title(page)).toBeVisible()
  // Checked after the title is visible; on a page not yet rendered, a hidden form would prove
  // nothing.
  await expect(form(page)).toBeHidden()
  await page.goBack()
  await expect(page).toHaveURL('/')
  await expect(title(page)).toBeHidden()
})

test('a dialog that opens by itself during a slow reload does not lead to the page before', async ({
  page,
  request,
}) => {
  const fault = (data: object) => request.post('/_control/faults', { data })
  const body = [{ consentType: 'general_pd', isGranted: true }]
  // Reports a single consent as granted, which makes the page ask for the one on health data, and
  // does so after a second.
  await fault({ path: '/api/v1.0/trainers/me/consents', status: 200, body, delayMs: 1000 })
  await page.goto('/self-training')
  // Added after the first visit, so it slows down the reload alone. As 1000 ms is less than 2500
  // ms, the dialog can open while the reload still waits for its document.
  await fault({ path: '/self-training', delayMs: 2500 })
  // Listening begins before the reload, which resolves on commit and would leave the load event to
  // be missed.
  const loading = page.waitForEvent('load')
  const consent = page.getByRole('dialog', { name: /данных о здоровье/ })
  await page.reload({ waitUntil: 'commit' }) // resolves already when the dialog's entry is added
  await expect(consent).toBeVisible()
  await loading
  await expect(consent).toBeVisible()
  await expect(page).toHaveURL('/self-training')
})

test('a question that is left by the back button was answered with no', async ({ page }) => {
  await page.goto('/exercises')
  const exercise = page.getByRole('article').first()
  await exercise.getByRole('heading').click() // on phones this shows the exercise's buttons
  await exercise.getByRole('button', { name: 'Удалить упражнение' }).click()
  await expect(page.getByRole('alertdialog')).toBeVisible()
  await page.goBack()
  await expect(page.getByRole('alertdialog')).toBeHidden()
  await page.goBack()
  await expect(page).toHaveURL('/')
  const params = { path: '/api/v1.0/exercises/*' }
  const requests = await (await page.request.get('/_control/requests', { params })).json()
  // Other methods may have been recorded on the same path, so the check looks at DELETE alone:
  // dismissing the question must not have removed the exercise.
  expect(requests.filter(({ method }: { method: string }) => method === 'DELETE')).toEqual([])
})
