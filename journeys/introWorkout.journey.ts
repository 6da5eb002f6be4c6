import { expect, type APIRequestContext, type Page } from '@playwright/test'

import type { Client, ClientDraft, ClientDraftListItem } from '@/domain/client'

import { readBody } from './support/answers'
import type { Session } from './support/session'
import { test } from './support/signedIn'
import { signIn as signInOn, signOut } from './support/signIn'

const TRAINER = 'trainer@palvano.test'

const button = (scope: Pick<Page, 'getByRole'>, name: string) =>
  scope.getByRole('button', { name, exact: true })
const row = (page: Page, name: string) =>
  page.getByRole('listitem').filter({ has: page.getByRole('heading', { name, exact: true }) })
const setOutage = (request: APIRequestContext, isOut: boolean) =>
  request.post('/_control/outage', { data: { api: isOut } })

/** What the device keeps under such keys. */
const readStored = (page: Page, key: string): Promise<unknown[]> =>
  page.evaluate(
    (part) =>
      new Promise((resolve) => {
        const found: unknown[] = []
        const opening = indexedDB.open('keyval-store')
        opening.addEventListener('success', () => {
          const reading = opening.result.transaction('keyval').objectStore('keyval').openCursor()
          reading.addEventListener('success', () => {
            const cursor = reading.result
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

async function openList(page: Page): Promise<void> {
  await page.goto('/clients')
  await page.getByRole('tab', { name: 'Вводные' }).click()
}

/** Also while the service is away: names, and the first letter in the next field. */
async function start(page: Page, name: string): Promise<string> {
  await openList(page)
  await button(page, 'Вводная тренировка').click()
  await page.getByLabel('Имя').pressSequentially(name)
  await page.keyboard.press('Enter')
  await page.keyboard.press('Enter')
  await page.waitForURL('**/clients/drafts/**')
  return new URL(page.url()).pathname.split('/')[3] ?? ''
}

async function addExercise(page: Page, type: string, search: string): Promise<void> {
  await button(page, 'Упражнение').click()
  await button(page, type).click()
  await page.getByPlaceholder('Найти упражнение').fill(search)
  await page.getByRole('dialog').getByRole('listitem').first().getByRole('button').click()
  await expect(page.getByRole('dialog')).toHaveCount(0)
}

const readDraft = (trainer: Session, id: string) =>
  readBody<ClientDraft>(trainer.get(`client-drafts/${id}`))

async function findDrafts(trainer: Session, name: string): Promise<ClientDraftListItem[]> {
  const { items } = await readBody<{ items: ClientDraftListItem[] }>(
    trainer.get(`client-drafts?searchTerm=${encodeURIComponent(name)}`),
  )
  return items
}

test('a session without the service lies on the device, and becomes a client later', async ({
  page,
  context,
  request,
  signIn,
}) => {
  const trainer = await signIn('trainer')
  await signInOn(page, TRAINER)
  // What a gym without a network needs is fetched ahead.
  await expect.poll(() => readStored(page, 'exercise-catalog')).toHaveLength(1)
  await setOutage(request, true)
  const id = await start(page, 'Ярополк')
  await page.getByLabel('Возраст').pressSequentially('34')
  await page.getByLabel('Вес').first().pressSequentially('82,5')
  await page.getByLabel('Противопоказания').pressSequentially('Колено, спина')
  await page.getByLabel('Комментарий').pressSequentially('Боится штанги')
  await addExercise(page, 'Силовое', 'присед')
  await page.getByLabel('Подход 1, вес, кг').pressSequentially('42,5')
  await page.getByLabel('Подход 1, повторения').pressSequentially('12')
  await page.reload()
  await expect(page.getByLabel('Подход 1, вес, кг')).toHaveValue('42,5')
  await expect(page.getByLabel('Возраст')).toHaveValue('34')
  await page.getByLabel('Рост').pressSequentially('181')
  // Kept, but not queued yet: the typing has not paused.
  await expect
    .poll(() => readStored(page, 'palvano-client-drafts'))
    .toMatchObject([{ draft: { height: 181 } }])
  await page.close()

  const next = await context.newPage()
  await openList(next)
  await expect(row(next, 'Ярополк')).toContainText('Ожидает отправки')
  await row(next, 'Ярополк').getByRole('link').click()
  await expect(next.getByLabel('Рост')).toHaveValue('181')
  await next.getByLabel('Подход 1, повторения').fill('10')
  await button(next, 'Завершить').click()
  await expect(next.getByText('Только просмотр')).toBeVisible()
  await openList(next)
  const other = await context.newPage()
  await openList(other)
  for (const tab of [next, other]) {
    await expect(row(tab, 'Ярополк')).toContainText('Ожидает отправки')
    await expect(button(row(tab, 'Ярополк'), 'Пригласить клиента')).toHaveCount(0)
  }

  await setOutage(request, false)
  for (const tab of [next, other]) await expect(row(tab, 'Ярополк')).toContainText('Завершена')
  expect(await findDrafts(trainer, 'Ярополк')).toHaveLength(1)
  expect(await readDraft(trainer, id)).toMatchObject({
    statusId: 2,
    age: 34,
    height: 181,
    startWeight: 82.5,
    contraindications: ['Колено', 'спина'],
    introProtocol: { entries: [{ sets: [{ weight: 42.5, reps: 10 }] }] },
  })

  const path = '/api/v1.0/client-drafts/*/convert-to-client'
  await request.post('/_control/faults', { data: { path, drop: 'after', times: 2 } })
  await button(row(next, 'Ярополк'), 'Пригласить клиента').click()
  await expect(next.getByText(/Не удалось/)).toBeVisible()
  await expect(row(next, 'Ярополк')).toContainText('Создан клиент')
  const { convertedClientId } = await readDraft(trainer, id)
  await row(next, 'Ярополк').getByRole('link').click()
  await next.getByRole('link', { name: 'Карточка' }).click()
  await expect(next).toHaveURL(new RegExp(`/clients/${convertedClientId}`))
  await expect(next.getByRole('heading', { name: 'Ярополк' })).toBeVisible()
  const { items } = await readBody<{ items: Client[] }>(
    trainer.get(`clients?searchTerm=${encodeURIComponent('Ярополк')}`),
  )
  expect(items).toMatchObject([{ id: convertedClientId, trainerNote: 'Боится штанги' }])
})

test('what was typed fast is there, and what the service refuses is put right before the end', async ({
  page,
  request,
  signIn,
}) => {
  const trainer = await signIn('trainer')
  await signInOn(page, TRAINER)
  await request.post('/_control/faults', {
    data: {
      method: 'PATCH',
      path: '/api/v1.0/client-drafts/*/intro/exercises/*',
      status: 400,
      body: { detail: 'Столько никто не поднимет' },
    },
  })
  const path = '/api/v1.0/client-drafts*'
  await request.post('/_control/faults', { data: { path, delayMs: 1500 } })
  const id = await start(page, 'Ярополк')
  await addExercise(page, 'Силовое', 'присед')
  await page.getByLabel('Подход 1, вес, кг').pressSequentially('9500')
  await page.keyboard.press('Tab')
  await page.keyboard.type('12')
  await button(page, 'Подход').click()
  await page.getByLabel('Подход 2, повторения').pressSequentially('10')
  await page.getByLabel('Комментарий').pressSequentially('Пришёл, увидел, поднял')
  await button(page, 'Завершить').click()
  await expect(page.getByText('Вводная завершена')).toBeVisible()

  await openList(page)
  await expect(row(page, 'Ярополк')).toContainText('Не отправлено')
  await row(page, 'Ярополк').getByRole('link').click()
  await expect(page.getByRole('main').getByRole('alert')).toContainText('Столько никто не поднимет')
  expect(await readDraft(trainer, id)).toMatchObject({ statusId: 1 })
  await request.delete('/_control/faults')
  await page.getByLabel('Подход 1, вес, кг').fill('95')
  await expect(page.getByRole('main').getByRole('alert')).toHaveCount(0)

  await openList(page)
  await button(row(page, 'Ярополк'), 'Пригласить клиента').click()
  await expect(page.getByRole('button', { name: 'Создать ссылку' })).toBeVisible()
  const { introProtocol, trainerNote, convertedClientId } = await readDraft(trainer, id)
  expect(page.url()).toContain(`/clients/${convertedClientId}/`)
  expect(trainerNote).toBe('Пришёл, увидел, поднял')
  expect(introProtocol.entries).toMatchObject([
    {
      sets: [
        { weight: 95, reps: 12 },
        { weight: null, reps: 10 },
      ],
    },
  ])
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
  await signOut(page)
  await page.waitForURL(/\/welcome/)

  const news = page.locator('[data-in-app-announcement]')
  await page.addLocatorHandler(news, () => button(news, 'Закрыть').click(), {
    noWaitAfter: true,
  })
  await setOutage(request, false)
  await signInOn(page, 'trainer2@palvano.test')
  await openList(page)
  await expect(page.getByText('Вводных пока нет')).toBeVisible()
  await page.goto(`/clients/drafts/${id}/intro`)
  await expect(page.getByText('Вводная тренировка не найдена')).toBeVisible()
  expect(await findDrafts(trainer, 'Ярополк')).toEqual([])
  await page.goto('/clients')
  await signOut(page)
  await page.waitForURL(/\/welcome/)

  await signInOn(page, TRAINER)
  await openList(page)
  await expect(row(page, 'Ярополк')).toContainText('В процессе')
  expect(await readDraft(trainer, id)).toMatchObject({ firstName: 'Ярополк', age: 34 })
})
