/*
 * Tests client tables at the level of the API: storing a spreadsheet for one client, and importing
 * a stored one as a training program. A file goes through three steps, a grant, an upload to the
 * granted address and a record that names the key, and the order matters to the service. The
 * import runs in the background, so its test polls the session until it is done.
 */
import { readFile } from 'node:fs/promises'

import { expect, test } from './support/journey'
import { Session } from './support/session'

test('a table is kept for one client, read by the service and downloaded under its name', async ({
  request,
  playwright,
  baseURL,
}) => {
  const trainer = await Session.start(request, 'trainer@palvano.test')
  // Takes the first hit, so the name has to match at least one client.
  const idOf = async (name: string) =>
    (await (await trainer.get(`clients?searchTerm=${name}`)).json()).items[0].id
  const files = `clients/${await idOf('Рябинина')}/attachments`
  const buffer = await readFile('service/files/tables/cycle.xls')
  const contentType = 'application/vnd.ms-excel'
  const file = { fileName: 'Цикл.xls', contentType, sizeBytes: buffer.length }
  // The grant carries the address, the form fields to send along with the file, and the key under
  // which the record later refers to it.
  const { uploadUrl, fields, key } = await (
    await trainer.post(`${files}/upload-grant`, file)
  ).json()
  const attachment = {
    storageKey: key,
    originalFileName: 'Цикл.xls',
    contentType,
    sizeBytes: buffer.length,
    title: 'Цикл',
    note: null,
  }
  expect((await trainer.post(files, attachment)).status(), 'nothing was uploaded yet').toBe(400)
  await request.post(uploadUrl, {
    multipart: { ...fields, file: { name: 'Цикл.xls', mimeType: contentType, buffer } },
  })
  const others = `clients/${await idOf('Гвоздева')}/attachments`
  // The file is uploaded by now, so this refusal is about the client: a key granted for one cannot
  // be attached to another.
  expect((await trainer.post(others, attachment)).status()).toBe(400)
  // Sends the identical record twice, as a client would after losing an answer. A second record
  // made by the repeat would show in the count of older ones below.
  for (const _ of ['answered', 'asked again']) await trainer.post(files, attachment)

  const [newest, ...older] = await (await trainer.get(files)).json()
  expect([newest.title, newest.sizeBytes, older.length]).toEqual(['Цикл', buffer.length, 1])
  const { sheets } = await (await trainer.get(`${files}/${newest.id}/content`)).json()
  expect(sheets).toMatchObject([{ name: 'Цикл', columnCount: 10 }])
  const { downloadUrl } = await (await trainer.get(`${files}/${newest.id}/download`)).json()
  const download = await request.get(downloadUrl)
  expect(await download.body()).toEqual(buffer)
  // The header carries the Cyrillic name percent-encoded, so 'Ц' appears as %D0%A6.
  expect(download.headers()['content-disposition']).toContain(encodeURIComponent('Цикл.xls'))

  const context = await playwright.request.newContext({ baseURL })
  const stranger = await Session.start(context, 'trainer2@palvano.test')
  // Another trainer gets 404 rather than 403, so the answer does not tell that the attachment
  // exists.
  expect((await stranger.get(`${files}/${newest.id}/content`)).status()).toBe(404)
  await context.dispose()
})

test('an import needs consent, goes on after a restart and ends as a program', async ({
  request,
  service,
}) => {
  const trainer = await Session.start(request, 'trainer@palvano.test')
  const { items } = await (await trainer.get('clients?searchTerm=Рябинина')).json()
  const clientId = items[0].id
  const [{ id: attachmentId }] = await (await trainer.get(`clients/${clientId}/attachments`)).json()
  const order = { clientId, attachmentId, startDate: '2025-03-03', durationWeeks: 4 }
  // The same order is sent three times: refused without consent, accepted, then refused while the
  // first import is running.
  const start = () => trainer.post('programs/imports', order)

  expect((await start()).status()).toBe(403)
  await trainer.post('programs/import-ai/consent?automatic=true')
  const { sessionId } = await (await start()).json()
  expect((await start()).status(), 'one at a time').toBe(409)
  // SIGKILL leaves the process no chance to save anything on its way out, so the import must go on
  // from what was already stored. The trainer's session is used again afterwards without a new
  // sign-in.
  await service.restart('SIGKILL')

  const session = async () => (await trainer.get(`programs/import-sessions/${sessionId}`)).json()
  await expect.poll(async () => (await session()).status, { timeout: 20_000 }).toBe('imported')
  const { importedProgramId, draft } = await session()
  const program = await (await trainer.get(`programs/${importedProgramId}`)).json()
  // The empty object matches any third day, but the array length still demands exactly three.
  expect(program).toMatchObject({
    name: draft.program.name,
    status: 'Draft',
    duration: { startDate: '2025-03-03', weeks: 4 },
    trainingDays: [{ name: 'День 1. Ноги' }, { name: 'День 2. Верх' }, {}],
  })
  const state = await (await trainer.get('programs/import-ai/state?automatic=true')).json()
  // A finished import must free the single place that caused the 409 above.
  expect(state.activeImport.hasActiveImport).toBe(false)
})
