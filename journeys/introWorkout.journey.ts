/*
 * Follows an intro workout draft through the clients list: created and edited on the device, sent
 * when possible, marked while waiting or refused, and finally turned into a client. Outages and
 * faults set through `/_control` decide when sending can succeed. The page is the device's view
 * and the trainer `Session` is the service's view, and the tests compare the two by the draft id,
 * which is known before the service has seen the draft. Several tests open the list before an
 * outage, so that it has been loaded once.
 */
import { expect, type APIRequestContext, type Page } from '@playwright/test'

import type { ClientDraft, ClientDraftListItem, ClientPage } from '@/domain/client'

import { readBody } from './support/answers'
import type { Session } from './support/session'
import { test } from './support/signedIn'
import { signIn as signInOn, signOut, skipTour } from './support/signIn'
import { readStored } from './support/stored'

const TRAINER = 'trainer@palvano.test'

/**
 * Accepts anything that can search by role, so the same helper works on the page, in a list row or
 * in a dialog.
 */
const button = (scope: Pick<Page, 'getByRole'>, name: string) =>
  scope.getByRole('button', { name, exact: true })
const row = (page: Page, name: string) =>
  page.getByRole('listitem').filter({ has: page.getByRole('heading', { name, exact: true }) })
/**
 * Takes down only the API, so signing in and out is not part of this outage.
 */
const setOutage = (request: APIRequestContext, isOut: boolean) =>
  request.post('/_control/outage', { data: { api: isOut } })

async function openList(page: Page): Promise<void> {
  // Loads the page anew, so the list shown afterwards cannot rest on what the previous page held
  // in memory.
  await page.goto('/clients')
  await page.getByRole('tab', { name: 'Вводные' }).click()
}

/** Starts an intro workout, which also works while the service is down. */
async function start(page: Page, name: string): Promise<string> {
  await openList(page)
  await button(page, 'Вводная тренировка').click()
  await page.getByLabel('Имя').pressSequentially(name)
  await page.keyboard.press('Enter')
  await page.keyboard.press('Enter')
  await page.waitForURL('**/clients/drafts/**')
  // The path has the form `/clients/drafts/<id>/intro`. It begins with a slash, so the split
  // yields an empty first part and the id is at index 3.
  return new URL(page.url()).pathname.split('/')[3] ?? ''
}

/** Completes the workout without sets, and confirms the question about that. */
async function complete(page: Page): Promise<void> {
  await button(page, 'Завершить').click()
  await button(page.getByRole('alertdialog'), 'Завершить').click()
}

const readDraft = (trainer: Session, id: string) =>
  readBody<ClientDraft>(trainer.get(`client-drafts/${id}`))

/**
 * Returns every match, so a test can also prove that a draft was not created twice.
 */
async function findDrafts(trainer: Session, name: string): Promise<ClientDraftListItem[]> {
  const { items } = await readBody<{ items: ClientDraftListItem[] }>(
    trainer.get(`client-drafts?searchTerm=${encodeURIComponent(name)}`),
  )
  return items
}

test('a draft waits on the device with a mark, and then makes one client', async ({
  page,
  context,
  request,
  signIn,
}) => {
  const trainer = await signIn('trainer')
  await signInOn(page, TRAINER)
  await openList(page)
  // Waits for the list to load while the service still answers; only then is the outage started.
  await expect(row(page, 'Роман Гущин')).toBeVisible()
  await setOutage(request, true)
  const id = await start(page, 'Ярополк')
  await page.getByLabel('Рост').pressSequentially('181')
  await page.getByLabel('Комментарий').pressSequentially('Боится штанги')
  // Stored on the device, but not queued yet, since there was no pause in typing.
  await expect
    .poll(() => readStored(page, `client-drafts:v2`))
    .toMatchObject([{ draft: { height: 181, trainerNote: 'Боится штанги' } }])
  // Closing right after typing is the hard case: the last values are stored but in no queue, so
  // the next page has to pick them up from the storage.
  await page.close()

  // Both tabs share one storage, and both could send the waiting draft. Just one draft may reach
  // the service.
  const tabs = [await context.newPage(), await context.newPage()] as const
  const [next] = tabs
  await openList(next)
  await row(next, 'Ярополк').getByRole('link').click()
  await expect(next.getByLabel('Рост')).toHaveValue('181')
  await complete(next)
  await expect(next.getByText('Только просмотр')).toBeVisible()
  for (const tab of tabs) {
    await openList(tab)
    await expect(row(tab, 'Ярополк')).toContainText('Ожидает отправки')
    // A draft that is still waiting offers no invitation, since the service could not convert it
    // yet.
    await expect(button(row(tab, 'Ярополк'), 'Пригласить клиента')).toHaveCount(0)
  }
  await setOutage(request, false)
  // Both tabs have to notice the sending without a reload, whichever of them did it.
  for (const tab of tabs) await expect(row(tab, 'Ярополк')).toContainText('Завершена')
  // One match with the id created on the device: the draft was neither doubled nor given another
  // id by the service.
  expect(await findDrafts(trainer, 'Ярополк')).toMatchObject([{ id }])

  const invite = button(row(next, 'Ярополк'), 'Пригласить клиента')
  const lists = { method: 'GET', path: '/api/v1.0/client-drafts', status: 500 }
  // The conversion is carried out but its answer is lost, and the list cannot be read either. The
  // single draft stays readable, because the list fault names the path without a wildcard.
  const conversion = { path: '/api/v1.0/client-drafts/*/convert-to-client', drop: 'after' }
  for (const data of [lists, conversion]) await request.post('/_control/faults', { data })
  await invite.click()
  // One click must still lead to the new client's page. The log then shows a single conversion
  // request, so the lost answer did not cause a second one.
  await expect(button(next, 'Создать ссылку')).toBeVisible()
  const { convertedClientId } = await readDraft(trainer, id)
  expect(next.url()).toContain(`/clients/${convertedClientId}/`)
  const conversions = await request.get(`/_control/requests?path=${conversion.path}`)
  expect(await conversions.json()).toHaveLength(1)
  const found = await readBody<ClientPage>(
    trainer.get(`clients?searchTerm=${encodeURIComponent('Ярополк')}`),
  )
  expect(found.items).toMatchObject([{ id: convertedClientId, trainerNote: 'Боится штанги' }])
})

test('a draft that is only on this device stays in the list while a search loads', async ({
  page,
  request,
}) => {
  await signInOn(page, TRAINER)
  const lists = '/api/v1.0/client-drafts'
  // With creation refused, the draft exists only on the device, so no answer to a search can
  // contain it.
  const refusal = { method: 'POST', path: lists, status: 400, body: { detail: 'Нет мест' } }
  await request.post('/_control/faults', { data: refusal })
  await start(page, 'Ярополк')
  await openList(page)
  await expect(row(page, 'Ярополк')).toContainText('Не отправлено')
  await request.post('/_control/faults', { data: { path: lists, delayMs: 3000 } })
  // The wait is set up before the text is entered, otherwise the request could be gone before
  // anyone listens for it.
  const searching = page.waitForRequest(/client-drafts\?.*searchTerm/)
  await page.getByRole('searchbox', { name: 'Найти вводную' }).fill('Олег')
  const answer = (await searching).response()
  // One second is well inside the three-second delay, so this looks at the list while the search
  // is still loading. The same check follows once the answer is in.
  await expect(row(page, 'Ярополк')).toBeVisible({ timeout: 1000 })
  await answer
  await expect(row(page, 'Ярополк')).toBeVisible()
})

test('what the service refuses is marked in the list, and goes again from there', async ({
  page,
  request,
  signIn,
}) => {
  const trainer = await signIn('trainer')
  await signInOn(page, TRAINER)
  const body = { detail: 'Проверьте рост' }
  const path = '/api/v1.0/client-drafts/*'
  // Refuses changes but not the creation. The draft therefore exists at the service with status 1,
  // although the page has already finished the workout.
  await request.post('/_control/faults', { data: { method: 'PATCH', path, status: 400, body } })
  const id = await start(page, 'Ярополк')
  await page.getByLabel('Рост').pressSequentially('181')
  await complete(page)
  await expect(button(page, 'Завершить')).toBeHidden()
  await openList(page)
  await expect(row(page, 'Ярополк')).toContainText('Не отправлено')
  expect(await readDraft(trainer, id)).toMatchObject({ statusId: 1 })

  await request.delete('/_control/faults')
  // The fault had no limit on its number, so it was removed first. This press then sends both the
  // height and the completion again.
  await button(row(page, 'Ярополк'), 'Повторить').click()
  await expect(page.getByText('Повторная отправка запущена')).toBeVisible()
  await expect(row(page, 'Ярополк')).toContainText('Завершена')
  expect(await readDraft(trainer, id)).toMatchObject({ statusId: 2, height: 181 })
})

test('another trainer on the device sees nothing, and the first one finds all of it', async ({
  page,
  request,
  signIn,
}) => {
  const trainer = await signIn('trainer')
  await signInOn(page, TRAINER)
  await openList(page)
  await expect(row(page, 'Роман Гущин')).toBeVisible()
  await setOutage(request, true)
  const id = await start(page, 'Ярополк')
  await page.getByLabel('Возраст').pressSequentially('34')
  await openList(page)
  await expect(row(page, 'Ярополк')).toContainText('Ожидает отправки')
  // Signs out while the draft still waits for sending. It has to stay on the device for its owner
  // without showing up for anyone else.
  await signOut(page)
  await page.waitForURL(/\/welcome/)

  const news = page.locator('[data-in-app-announcement][data-state=open]') // not the fading one
  // The announcement may open at any moment and cover the page. The handler closes it whenever it
  // gets in the way of an action.
  await page.addLocatorHandler(news, () => button(news, 'Закрыть').click())
  // The service is back before the second trainer signs in, so the waiting draft could now be sent
  // under the wrong account. The empty search below shows that it was not.
  await setOutage(request, false)
  await signInOn(page, 'trainer2@palvano.test')
  await skipTour(page)
  await openList(page)
  await expect(page.getByText('Вводных пока нет')).toBeVisible()
  // Even the exact address of the draft must not open it for the other trainer.
  await page.goto(`/clients/drafts/${id}/intro`)
  await expect(page.getByText('Вводная тренировка не найдена')).toBeVisible()
  expect(await findDrafts(trainer, 'Ярополк')).toEqual([])
  await page.goto('/clients')
  await signOut(page)
  await page.waitForURL(/\/welcome/)

  await signInOn(page, TRAINER)
  await openList(page)
  // The owner's return is enough to send the draft. It shows as in progress because the workout
  // was not completed.
  await expect(row(page, 'Ярополк')).toContainText('В процессе')
  expect(await readDraft(trainer, id)).toMatchObject({ firstName: 'Ярополк', age: 34 })
})
