/*
 * Drives the signals tab, the page of clients at risk and the red flags card as a trainer would,
 * and compares the screen with what the fake service received. `episodes` answers readings and
 * updates alike, `isReadable` can make the readings alone fail, and both are looked up at every
 * request, so a test changes them between two steps. `updates` records the sent decisions, also
 * the failed ones, and `errors` the messages meant for the toaster.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { h } from 'vue'

import { markServerHealthy } from '@/core/connectivity'
import { setErrorToaster } from '@/core/errorToast'
import { queryKeys } from '@/core/queryKeys'
import type { RedFlagClient, RedFlagEpisode } from '@/domain/redFlag'
import { startFakeService } from '@/testing/fakeService'

import { createEpisode, openPage } from '../dashboard.fixture'
import AtRiskClientsPage from './AtRiskClientsPage.vue'
import ClientSignalsTab from './ClientSignalsTab.vue'
import RedFlagsCard from './RedFlagsCard.vue'

/** The service's answer; undefined makes the request fail. */
let episodes: RedFlagEpisode[] | undefined
let isReadable: boolean
let requests: string[]
let updates: unknown[]
let errors: string[]

beforeEach(async () => {
  episodes = [createEpisode()]
  isReadable = true
  updates = []
  errors = []
  setErrorToaster((text) => errors.push(text))
  markServerHealthy()
  requests = await startFakeService(async (request) => {
    if (request.method === 'PATCH') updates.push(await request.json())
    if (request.method === 'GET' && !isReadable) return new Response(null, { status: 500 })
    return episodes ?? new Response(null, { status: 500 })
  })
  return () => {
    vi.useRealTimers()
    vi.unstubAllGlobals()
  }
})

const button = (name: string) => page.getByRole('button', { name, exact: true })
const text = (words: string | RegExp) => page.getByText(words)
const note = page.getByRole('textbox', { name: 'Заметка' })

const openTab = () => openPage(ClientSignalsTab, { path: '/clients/pavel/signals' })

test('a typed note goes along with any decision, and stays while it can not', async () => {
  const { router } = await openTab()
  await button('Отложить').click()
  await note.fill('  Позвонить ')
  // Escape closes the dialog without a decision; the note must survive as a draft and go with the
  // next button pressed.
  await userEvent.keyboard('{Escape}')

  episodes = undefined
  await button('Готово').click()
  await vi.waitFor(() => expect(errors).toEqual(['Не удалось обновить сигнал']))
  void router.push('/')
  await page.getByRole('alertdialog').getByRole('button', { name: 'Вернуться' }).click()

  episodes = []
  await button('Готово').click()
  await expect.element(text('Сигнал обработан')).toBeVisible()
  const update = { status: 'resolved', note: 'Позвонить' }
  // Equal bodies, with the spaces around the note removed: the failure didn't cost the note, and
  // nothing was sent a third time.
  expect(updates).toEqual([update, update])
  await expect.element(text('Пока нет сигналов')).toBeVisible()
})

test('a decision and its note hold everywhere, though nothing can be read again', async () => {
  const { queryClient } = await openTab()
  await expect.element(text('Пропустил 3 тренировки')).toBeVisible()
  const startPage = queryKeys.dashboard.summary('today')
  const client = { clientId: 'pavel', flags: [createEpisode()] }
  // Acts as a start page loaded earlier. Its key begins with `summary()`, the prefix under which
  // `useUpdateRedFlagEpisode` changes cached answers.
  queryClient.setQueryData(startPage, { redFlags: [client] })
  // From here on the new state can come from the cache alone, as updates succeed while readings
  // fail.
  isReadable = false
  await button('Отложить').click()
  await note.fill('Позвонить')
  await userEvent.keyboard('{Escape}')
  await button('В работу').click()
  const flag = { triageStatus: 'in_progress', note: 'Позвонить' }
  await vi.waitFor(() =>
    expect(queryClient.getQueryData(startPage)).toMatchObject({ redFlags: [{ flags: [flag] }] }),
  )
  await button('Готово').click()
  await vi.waitFor(() => expect(updates).toHaveLength(2))
  expect(updates[1]).toEqual({ status: 'resolved', note: 'Позвонить' })
  // The resolved flag was the client's last one, so the client leaves the list as well.
  await vi.waitFor(() =>
    expect(queryClient.getQueryData(startPage)).toMatchObject({ redFlags: [] }),
  )
})

test('on a phone a client opens for decisions, and closes over a typed note', async () => {
  await page.viewport(390, 844)
  await openPage(AtRiskClientsPage)
  const signals = button('Сигналы: Павел Громов')
  await expect.element(text('Пропустил 3 тренировки')).toBeVisible()
  expect(button('Готово').elements()).toEqual([])

  await signals.click()
  await button('Отложить').click()
  await note.fill('Позвонить')
  await userEvent.keyboard('{Escape}')
  // A click on the text opens the client and triggers none of the buttons.
  await signals.click({ position: { x: 100, y: 50 } })
  await expect.element(signals).toHaveAttribute('aria-expanded', 'false')
  await expect.element(button('Готово')).not.toBeInTheDocument()

  // Opened again, the client must still hold the note typed before it was closed.
  await signals.click()
  await button('Готово').click()
  await vi.waitFor(() => expect(updates).toEqual([{ status: 'resolved', note: 'Позвонить' }]))
})

test('overnight, an untouched date follows the day and an untouched note the service', async () => {
  const toFake = ['Date', 'setInterval', 'clearInterval'] as const
  // At 23:59:30 on 18 April the proposed day is the 19th. One minute later it is 00:00:30 on the
  // 19th, so the untouched date must move to the 20th. `setInterval` is faked along with `Date` so
  // that advancing the time also fires the page's intervals.
  vi.useFakeTimers({ now: new Date('2026-04-18T23:59:30+03:00'), toFake: [...toFake] })
  const { queryClient } = await openTab()
  await button('Отложить').click()
  await expect.element(text('19 апр. 2026 г.')).toBeVisible()
  vi.advanceTimersByTime(60_000)
  await expect.element(text('20 апр. 2026 г.')).toBeVisible()
  await vi.waitFor(() => expect(queryClient.isFetching()).toBe(0))

  episodes = [createEpisode({ note: 'Отпуск' })]
  await queryClient.invalidateQueries({ queryKey: queryKeys.dashboard.all() })
  await expect.element(note).toHaveValue('Отпуск')
  await page.getByRole('dialog').getByRole('button', { name: 'Отложить', exact: true }).click()
  await vi.waitFor(() =>
    expect(updates).toEqual([
      { status: 'snoozed', snoozedUntilDate: '2026-04-20', note: 'Отпуск' },
    ]),
  )
})

test('what is over is history, and can be triaged only while it is still there', async () => {
  // Snoozed still counts as active. Resolved is history but still detected, so it can be triaged
  // again; the third one is new by status, yet history without buttons because it is no longer
  // detected.
  episodes = [
    createEpisode({ episodeId: 'snoozed', description: 'Отложенный', triageStatus: 'snoozed' }),
    createEpisode({ episodeId: 'done', description: 'Обработанный', triageStatus: 'resolved' }),
    createEpisode({ episodeId: 'gone', description: 'Прошедший', isCurrentlyDetected: false }),
  ]
  await openTab()
  await expect.element(text('Активные (1)')).toBeVisible()
  await expect.element(text('История (2)')).toBeVisible()
  const hasButtons = (description: string) =>
    page.getByRole('listitem').filter({ hasText: description }).getByRole('button').elements()
      .length > 0
  expect(['Отложенный', 'Обработанный', 'Прошедший'].map(hasButtons)).toEqual([true, true, false])
})

// An action path is used as a link if it stays within the app. `//example.org` begins with a slash
// too, but browsers read it as another host, so it falls back to the client's overview like a
// missing path.
test.each([
  [null, '/clients/pavel/overview'],
  ['https://example.org', '/clients/pavel/overview'],
  ['//example.org', '/clients/pavel/overview'],
  ['/clients/pavel/program', '/clients/pavel/program'],
])('the action path %s leads to %s', async (actionPath, address) => {
  episodes = [createEpisode({ actionPath })]
  await openTab()
  const link = page.getByRole('link', { name: 'Открыть программу' })
  await expect.element(link).toHaveAttribute('href', address)
})

test('signals that can not be loaded are not taken for none', async () => {
  episodes = undefined
  await openTab()
  await expect.element(page.getByRole('alert')).toHaveTextContent('Не удалось загрузить сигналы')
  expect(text('Пока нет сигналов').elements()).toEqual([])
})

test('clients at risk are filtered by status and type', async () => {
  await openPage(AtRiskClientsPage)
  await expect.element(text('Найдено: 1 · Новый')).toBeVisible()
  await expect.element(page.getByRole('region', { name: 'Группа: Высокий' })).toBeVisible()
  expect(document.title).toBe('Клиенты с риском (1) · Palvano')

  // The service still returns this episode, but the page leaves out what is no longer detected,
  // hence 0 found even for all statuses.
  episodes = [createEpisode({ isCurrentlyDetected: false })]
  await button('Все').click()
  await expect.element(text('Найдено: 0 · Все')).toBeVisible()
  await expect.element(text('Сигналов нет')).toBeVisible()
  await page.getByLabelText('Тип').click()
  await page.getByRole('option', { name: 'Мало белка' }).click()
  const path = 'GET dashboard/red-flag-episodes?status='
  // The whole list is compared: a changed filter costs one request, and no type parameter is sent
  // until a type is chosen.
  await vi.waitFor(() =>
    expect(requests).toEqual([
      `${path}new`,
      `${path}all`,
      `${path}all&flagType=chronic_low_protein`,
    ]),
  )
})

test('a risk and a status that a later service has added are shown plainly', async () => {
  const flag = { ...createEpisode(), triageStatus: 'delegated', severity: 'odd', type: 'odd' }
  const client = { clientId: 'pavel', clientName: 'Павел Громов', riskTier: 'odd', flags: [flag] }
  // The round trip through JSON yields `any`, which lets values outside the declared unions pass
  // the type check.
  const clients: RedFlagClient[] = [JSON.parse(JSON.stringify(client))]
  await openPage({ render: () => h(RedFlagsCard, { clients }) })
  await expect.element(text('Пропустил 3 тренировки')).toBeVisible()
  // `knownTier` turns the unknown tier into `info`, whose label is expected.
  await expect.element(page.getByRole('img', { name: 'Уровень риска: Заметка' })).toBeVisible()
})
