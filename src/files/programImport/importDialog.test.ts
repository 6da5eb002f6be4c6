/*
 * Runs the import dialog in a browser against a fake service and checks what the user sees, which
 * requests are made and when polling stops. The service's state lives in module variables that are
 * reset before each test; the handlers read them at the time of a request, so a test moves an
 * import along by assigning a new value and then advancing the clock. Success and error toasts end
 * up in one shared mock.
 */
import { VueQueryPlugin } from '@tanstack/vue-query'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'

import { setErrorToaster } from '@/core/errorToast'
import { createAppQueryClient } from '@/core/queryClient'
import type { ImportSession } from '@/domain/programImport'
import { startFakeService } from '@/testing/fakeService'
import { toast } from '@/ui/toast'

import ProgramImportDialog from '../ProgramImportDialog.vue'

/**
 * Describes a running import without a result; a test passes just the fields that differ.
 */
const session = (changes: Partial<ImportSession> = {}): ImportSession => ({
  id: 's1',
  status: 'generating',
  importedProgramId: null,
  programName: null,
  errorMessage: null,
  draft: null,
  ...changes,
})
const imported = session({
  status: 'imported',
  importedProgramId: 'new',
  programName: 'Сила',
  draft: { program: { name: 'Сила' } },
})

/**
 * Assigning to these in the middle of a test changes the next answer of the service, not those
 * already given.
 */
let sessions: ImportSession[]
let consent: boolean
let answers: Record<string, () => unknown>
let requests: string[]
const messages = vi.fn<(text: string) => void>()
const onImported = vi.fn<(programId: string) => void>()

beforeEach(async () => {
  // Only intervals are faked: polls follow the clock that a test advances, while `setTimeout` and
  // promises keep running in real time.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  vi.spyOn(toast, 'success').mockImplementation(messages)
  setErrorToaster(messages)
  sessions = []
  consent = true
  // The PDF should be missing from the choices, which makes the second file the first table. The
  // capitals check that the ending is compared without regard to case.
  const files = ['план.pdf', 'Замеры.csv', 'ПРОГРАММА.XLSX']
  answers = {
    'GET clients/anna/attachments': () =>
      files.map((originalFileName) => ({ id: originalFileName, originalFileName })),
    'GET programs/import-ai/state': () => ({
      consent: { accepted: consent },
      activeImport: { hasActiveImport: false },
    }),
    'POST programs/import-ai/consent': () => {
      consent = true
      return new Response(null, { status: 204 })
    },
    'GET programs/import-sessions': () => sessions,
    'GET programs/import-sessions/s1': () => sessions[0],
    'POST programs/imports': () => {
      // From here on both the list and the poll by id find the new session, as they read the same
      // array.
      sessions = [session({ status: 'pending' })]
      return { sessionId: 's1' }
    },
  }
  requests = await startFakeService(({ method, url }) => {
    // Keeps what lies between the version prefix and the query:
    // `…/api/v1.0/programs/import-sessions?pageSize=5` becomes `programs/import-sessions`, which
    // matches the keys of `answers`.
    const [path = ''] = (url.split('/api/v1.0/')[1] ?? '').split('?')
    return answers[`${method} ${path}`]?.()
  })
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

const button = (name: string) => page.getByRole('button', { name, exact: true })
const start = button('Импортировать программу')
const table = page.getByLabelText('Таблица программы')
const text = (content: string | RegExp) => page.getByText(content)
/**
 * Counts by prefix, so the end of the text matters: `GET programs/import-sessions?` counts
 * requests for the list, while `GET programs/import-sessions/s1` counts polls of one import.
 */
const countOf = (request: string) => requests.filter((made) => made.startsWith(request)).length

async function openDialog(initialAttachmentId?: string) {
  const plugins: [[typeof VueQueryPlugin, object]] = [
    [VueQueryPlugin, { queryClient: createAppQueryClient() }],
  ]
  const props = { clientId: 'anna', open: true, initialAttachmentId, onImported }
  return render(ProgramImportDialog, { props, global: { plugins } })
}

test.each([
  ['the given table', 'ПРОГРАММА.XLSX', 'ПРОГРАММА.XLSX'],
  ['the first one when none is given', undefined, 'Замеры.csv'],
])('the dialog starts on %s', async (_, given, chosen) => {
  await openDialog(given)
  await expect.element(table).toHaveValue(chosen)
  await expect.element(start).toBeEnabled()
  const options = table.element().querySelectorAll('option')
  // The empty value belongs to an option that stands for no table.
  expect([...options].map(({ value }) => value)).toEqual(['', 'Замеры.csv', 'ПРОГРАММА.XLSX'])
})

test('nothing starts without consent, and a program takes 1 to 52 weeks', async () => {
  consent = false
  await openDialog()
  await expect.element(start).toBeDisabled()
  await button('Разрешить обработку таблиц').click()
  await expect.element(start).toBeEnabled()
  await expect.element(button('Разрешить обработку таблиц')).not.toBeInTheDocument()
  // 0 and 53 lie just outside the allowed range, and the empty field stands for no number at all.
  for (const weeks of ['0', '53', '']) {
    await page.getByLabelText('Длительность, недель').fill(weeks)
    await expect.element(start).toBeDisabled()
  }
})

test('an import is followed until its program is there, also after closing', async () => {
  const screen = await openDialog()
  await start.click()
  await expect.element(text('Файл ожидает обработки')).toBeVisible()
  expect(messages.mock.calls).toEqual([['Импорт запущен']])
  // A start names the list as stale, so the list is requested a second time.
  await vi.waitFor(() => expect(countOf('GET programs/import-sessions?')).toBeGreaterThan(1))

  await screen.rerender({ open: false })
  await expect.element(text('Файл ожидает обработки')).not.toBeInTheDocument()
  const polls = countOf('GET programs/import-sessions/s1')
  // Ten seconds would hold five polls at the interval of 2 seconds, so an unchanged count shows
  // that closing has stopped them.
  vi.advanceTimersByTime(10_000)
  expect(countOf('GET programs/import-sessions/s1')).toBe(polls)

  // The import moves on while the dialog is closed; opening it again has to pick up the new state.
  sessions = [session()]
  await screen.rerender({ open: true })
  await expect.element(text('Переносим и проверяем программу')).toBeVisible()
  sessions = [imported]
  // One polling interval of a running import.
  vi.advanceTimersByTime(2000)
  await expect.element(text('Программа создана')).toBeVisible()
  await vi.waitFor(() => expect(onImported.mock.calls).toEqual([['new']]))

  // Opened again after the end, the dialog offers a new start, and the finished import is reached
  // through its entry in the list.
  await screen.rerender({ open: false })
  await screen.rerender({ open: true })
  await expect.element(start).toBeEnabled()
  await button('Сила Создана').click()
  await expect.element(button('Готово')).toBeVisible()
})

test('a start whose answer was lost is found and followed', async () => {
  // The service stores the session and then loses the answer. The session has no program id, so
  // `isIt` accepts it without comparing dates, and the dialog follows it instead of sending a
  // second start.
  answers['POST programs/imports'] = () => {
    sessions = [session({ status: 'failed' })] // the import fails before its first poll
    throw new TypeError('Failed to fetch')
  }
  await openDialog()
  await start.click()
  await expect.element(text('Не удалось импортировать программу')).toBeVisible()
  await expect
    .element(text('В файле недостаточно однозначных данных. Программа не создана.'))
    .toBeVisible()
  await expect.element(start).toBeEnabled()
  expect(countOf('POST programs/imports')).toBe(1)
})

test('a poll that fails is repeated; an import that is not there ends the waiting', async () => {
  sessions = [session()]
  // The list still reports a running import, so its state stays visible beside the message while
  // the polls fail.
  answers['GET programs/import-sessions/s1'] = () => new Response(null, { status: 500 })
  await openDialog()
  await expect.element(text(/Импорт продолжает выполняться на сервере/)).toBeVisible()
  await expect.element(text('Переносим и проверяем программу')).toBeVisible()

  answers['GET programs/import-sessions/s1'] = () => session()
  // After a failure the next poll comes after 5 seconds, not 2.
  vi.advanceTimersByTime(5000)
  await expect.element(text(/Импорт продолжает выполняться на сервере/)).not.toBeInTheDocument()

  answers['GET programs/import-sessions/s1'] = () => new Response(null, { status: 404 })
  vi.advanceTimersByTime(2000)
  await expect.element(text('Импорт не найден.')).toBeVisible()
  await expect.element(start).toBeEnabled()
  const polls = countOf('GET programs/import-sessions/s1')
  // Long enough for four polls at the slower interval, so an equal count proves that a 404 ends
  // the polling.
  vi.advanceTimersByTime(20_000)
  expect(countOf('GET programs/import-sessions/s1')).toBe(polls)
})

test('what could not be loaded says so', async () => {
  const failure = () => new Response(null, { status: 500 })
  answers['GET clients/anna/attachments'] = failure
  answers['GET programs/import-ai/state'] = failure
  answers['GET programs/import-sessions'] = failure
  await openDialog()
  await expect.element(text('Не удалось загрузить таблицы клиента.')).toBeVisible()
  await expect.element(text('Не удалось проверить доступность импорта.')).toBeVisible()
  await expect.element(text('Не удалось загрузить предыдущие импорты.')).toBeVisible()
  // One button for each of the three requests that failed.
  expect(button('Повторить').elements()).toHaveLength(3)
  await expect.element(start).toBeDisabled()
})
