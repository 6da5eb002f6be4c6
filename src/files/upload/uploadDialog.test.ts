/*
 * Checks the file rules directly, and then the upload dialog in a browser against a fake service
 * and a fake storage. An upload takes three steps: a grant from the service, the file to the
 * storage, and a confirmation that creates the record. The tests interrupt these steps at
 * different points by holding back or rejecting an answer, and then look at the requests, the
 * recorded events and the messages. Module variables hold the service's state and are reset before
 * each test.
 */
import { VueQueryPlugin } from '@tanstack/vue-query'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'

import { setErrorToaster } from '@/core/errorToast'
import { createAppQueryClient } from '@/core/queryClient'
import type { ClientAttachment } from '@/domain/attachment'
import { startFakeService } from '@/testing/fakeService'
import { createFile, startFakeStorage } from '@/testing/fakeStorage'
import { toast } from '@/ui/toast'

import AttachmentUploadDialog from '../AttachmentUploadDialog.vue'
import { findFault, suggestTitle } from './tableFile'

const LIST = 'GET clients/anna/attachments'
const CONFIRMATION = 'POST clients/anna/attachments'

/**
 * The attachments in the service, where another device adds one with each upload. `confirm` decides whether
 * its answer arrives.
 */
let stored: Partial<ClientAttachment>[]
let confirm: () => Promise<void>
let requests: string[]
/**
 * The bodies of the confirmations in the order received; requests for a grant aren't included.
 */
let sent: Record<string, unknown>[]
const messages = vi.fn<(text: string) => void>()
const events = vi.fn<(event: string, value: unknown) => void>()

beforeEach(async () => {
  stored = [{ id: 'old' }]
  confirm = () => Promise.resolve()
  sent = []
  vi.spyOn(toast, 'success').mockImplementation(messages)
  vi.spyOn(console, 'warn').mockReturnValue()
  setErrorToaster(messages)
  requests = await startFakeService(async (request) => {
    // Every GET is answered with the list, whatever its path.
    if (request.method === 'GET') return stored
    const body = await request.json()
    if (request.url.endsWith('/upload-grant')) {
      // The storage key contains the file's name and later becomes the attachment's id, so `1.csv`
      // is expected as `file/1.csv`.
      const key = `file/${body.fileName}`
      const fields = { key, 'Content-Type': body.contentType, policy: 'p', signature: 's' }
      return { uploadUrl: 'https://storage.test/', method: 'POST', fields, key }
    }
    sent.push(body)
    const { storageKey: id, ...attachment } = body
    // Taken from the length before the upload: with one stored entry the time ends in `01Z`. Both
    // new entries share it, so the time can't tell them apart.
    const createdOnUtc = `2025-05-09T12:00:0${stored.length}Z`
    // Has the same file name, type and size as the upload and differs in title and id. It is put
    // first, so code that took the first new entry would report the wrong one.
    const fromElsewhere = { ...attachment, id: 'elsewhere', title: 'Питание', createdOnUtc }
    stored = [fromElsewhere, ...stored, { ...attachment, id, createdOnUtc }]
    // The record is stored before this wait, so a rejection means that the work was done and just
    // the answer was lost.
    await confirm()
    return {}
  })
})
afterEach(() => vi.unstubAllGlobals())

const button = (name: string) => page.getByRole('button', { name, exact: true })

async function openDialog() {
  const plugins: [[typeof VueQueryPlugin, object]] = [
    [VueQueryPlugin, { queryClient: createAppQueryClient() }],
  ]
  const props = {
    clientId: 'anna',
    open: true,
    'onUpdate:open': (open: boolean) => {
      events('open', open)
      // Plays the parent that passes the new state back down. `screen` is assigned after
      // rendering, so this must not run earlier.
      void screen.rerender({ open })
    },
    onUploaded: (id: string) => events('uploaded', id),
  }
  const screen = await render(AttachmentUploadDialog, { props, global: { plugins } })
  return screen
}

async function choose(name: string): Promise<void> {
  // Waits until the dialog is open before it looks for the file field.
  await expect.element(button('Отмена')).toBeVisible()
  // The type given here is deliberately not that of a table: the content type has to come from the
  // file's name.
  await page
    .getByLabelText('Файл', { exact: true })
    .upload(createFile(name, 'text/plain', 'Жим;3;8'))
  await expect.element(page.getByText(name, { exact: true })).toBeVisible()
}

// Exactly 10 MiB is accepted and one byte more is refused. An empty PDF is reported for its
// format, since that is checked before the size.
test.each([
  ['Замеры.CSV', 5, undefined],
  ['данные', 5, 'Неподдерживаемый формат файла'],
  ['план.pdf', 0, 'Неподдерживаемый формат файла'],
  ['план.xlsx', 0, 'Нельзя загрузить пустой файл'],
  ['план.xls', 10 * 1024 * 1024, undefined],
  ['план.xls', 10 * 1024 * 1024 + 1, 'Файл слишком большой'],
])('%s of %d bytes: %s', (name, size, fault) => {
  // Overrides the size, so no file of 10 MiB has to be built.
  const file = Object.defineProperty(createFile(name, ''), 'size', { value: size })
  expect(findFault(file)?.title).toBe(fault)
})

// Only the last ending is cut off, and 250 letters are shortened to the limit of 200.
test.each([
  ['Отчёт.за.май.xlsx', 'Отчёт.за.май'],
  [`${'а'.repeat(250)}.csv`, 'а'.repeat(200)],
])('%s suggests a title', (name, title) => {
  expect(suggestTitle(createFile(name, ''))).toBe(title)
})

test('the first of the files that are dropped is taken', async () => {
  await openDialog()
  const dataTransfer = new DataTransfer()
  for (const name of ['1.csv', '2.csv']) dataTransfer.items.add(createFile(name, '', 'Жим'))
  const zone = button('Перетащи файл сюда или нажми для выбора xlsx, xls, csv · до 10 МБ').element()
  zone.dispatchEvent(new DragEvent('drop', { bubbles: true, cancelable: true, dataTransfer }))
  await expect.element(page.getByLabelText('Название')).toHaveValue('1')
})

test('a table goes to the storage, and its record to the client', async () => {
  const uploads = startFakeStorage()
  await openDialog()
  await choose('Замеры.CSV')
  // The spaces around the title should be trimmed, and a note of nothing but spaces should be sent
  // as null.
  await page.getByLabelText('Название').fill(' Замеры за май ')
  await page.getByLabelText('Заметка').fill('  ')
  await button('Сохранить').click()
  await vi.waitFor(() => expect(uploads).toHaveLength(1))
  const form = uploads[0]?.body
  expect(form instanceof FormData && form.get('Content-Type')).toBe('text/csv')
  // One of four parts sent is shown as 25 percent.
  uploads[0]?.report(1, 4)
  await expect.element(page.getByRole('progressbar')).toHaveAttribute('aria-valuenow', '25')
  uploads[0]?.answer(204)
  // This must be the last event, so the closing checked below came before it.
  await vi.waitFor(() => expect(events).toHaveBeenLastCalledWith('uploaded', 'file/Замеры.CSV'))
  expect(sent).toEqual([
    {
      storageKey: 'file/Замеры.CSV',
      originalFileName: 'Замеры.CSV',
      contentType: 'text/csv',
      sizeBytes: 7,
      title: 'Замеры за май',
      note: null,
    },
  ])
  expect(messages.mock.calls).toEqual([['Файл загружен']])
  expect(events).toHaveBeenCalledWith('open', false)
})

test('an upload that is closed is cut off in silence', async () => {
  const uploads = startFakeStorage()
  await openDialog()
  await choose('1.csv')
  await button('Сохранить').click()
  await vi.waitFor(() => expect(uploads).toHaveLength(1))
  // The abort event on the upload shows that the transfer itself was stopped, not just hidden.
  const ended = vi.fn<() => void>()
  uploads[0]?.addEventListener('abort', ended)
  await button('Отмена').click()
  await vi.waitFor(() => expect(ended).toHaveBeenCalled())
  expect(sent).toEqual([])
  expect(messages).not.toHaveBeenCalled()
})

test('a file chosen while an earlier one is still being confirmed stays', async () => {
  startFakeStorage((upload) => upload.answer(204))
  let answer = (): void => undefined
  // Hands the promise's `resolve` to the test, which holds the confirmation open until `answer` is
  // called.
  confirm = () => new Promise((resolve) => (answer = resolve))
  const screen = await openDialog()
  await choose('1.csv')
  await button('Сохранить').click()
  await vi.waitFor(() => expect(sent).toHaveLength(1))
  // The file is already in the storage and its record has been sent, so closing now doesn't cancel
  // the upload; its message still appears below.
  await button('Отмена').click()
  await expect.element(button('Отмена')).not.toBeInTheDocument()
  await screen.rerender({ open: true })
  await choose('2.csv')

  // Counted just before the answer, so that a later request for the list must come from the
  // finished confirmation.
  const before = requests.filter((request) => request === LIST).length
  answer()
  await vi.waitFor(() => expect(messages.mock.calls).toEqual([['Файл загружен']]))
  expect(requests.filter((request) => request === LIST).length).toBeGreaterThan(before)
  // The end of the first upload must neither clear nor close the form that now holds the second
  // file.
  await expect.element(page.getByLabelText('Название')).toHaveValue('2')
  await expect.element(button('Сохранить')).toBeEnabled()
})

test('a confirmation whose answer was lost is found in the list, not repeated', async () => {
  startFakeStorage((upload) => upload.answer(204))
  confirm = () => Promise.reject(new TypeError('Failed to fetch'))
  await openDialog()
  await choose('1.csv')
  await button('Сохранить').click()
  await vi.waitFor(() => expect(events).toHaveBeenLastCalledWith('uploaded', 'file/1.csv'))
  // A single confirmation shows that the record was recognised in the list, beside the similar
  // entry from elsewhere.
  expect(requests.filter((request) => request === CONFIRMATION)).toHaveLength(1)
  expect(messages).toHaveBeenLastCalledWith('Файл загружен')
})

test('a table that was not confirmed keeps its words, and is not sent to the storage again', async () => {
  const uploads = startFakeStorage((upload) => upload.answer(204))
  // Takes the record out again before failing, so the list shows that the confirmation had no
  // effect.
  confirm = () => {
    stored = [{ id: 'old' }]
    return Promise.reject(new TypeError('Failed to fetch'))
  }
  await openDialog()
  await choose('1.csv')
  await page.getByLabelText('Заметка').fill('Спина')
  await button('Сохранить').click()
  // This one message reports the failure; the form stays open for another try.
  await vi.waitFor(() => expect(messages).toHaveBeenCalledOnce())
  confirm = () => Promise.resolve()
  await button('Сохранить').click()
  await vi.waitFor(() => expect(events).toHaveBeenLastCalledWith('uploaded', 'file/1.csv'))
  // Two confirmations carry the same note, while the count below shows that the file went to the
  // storage once.
  expect(sent.map(({ note }) => note)).toEqual(['Спина', 'Спина'])
  expect(uploads).toHaveLength(1)
})
