import { Session } from './support/session'
import { expect, SHELLS, test } from './support/shell'
import { signInToShell } from './support/shellSignIn'
import { BENCH, CLIENT, exercise, press, readResults } from './support/workout'

const FILM = { stagedId: 'film', name: 'жим.mp4', size: 12, mimeType: 'video/mp4' }

for (const platform of SHELLS) {
  test.describe(platform, () => {
    test.use({ platform })

    test('a film of a set arrives while the phone is in the pocket', async ({
      browser,
      page,
      shell,
      request,
    }) => {
      const client = await Session.start(request, CLIENT)
      const pending = new Map<string, object>()
      shell.answer('PalvanoMedia.captureVideo', () => FILM)
      shell.answer('PalvanoUploader.getPendingEvents', () => ({ events: [...pending.values()] }))
      shell.answer('PalvanoUploader.acknowledgeEvent', ({ eventId }) => {
        pending.delete(String(eventId))
      })
      await shell.launch()
      await signInToShell({ browser, page, shell, request }, CLIENT)
      await page.getByRole('button', { name: 'Начать тренировку' }).click()
      await press(page, BENCH, 'Видео')
      await press(page, BENCH, '2')
      await page.getByRole('button', { name: 'Записать', exact: true }).click()
      await expect.poll(() => shell.callsOf('PalvanoUploader.uploadMultipart')).toHaveLength(1)
      await expect(exercise(page, BENCH).getByRole('progressbar')).toBeVisible()

      // Nobody tells the page, which the system is about to end.
      const [upload] = shell.callsOf('PalvanoUploader.uploadMultipart')
      const { url, fields } = upload as { url: string; fields: Record<string, string> }
      const file = {
        name: FILM.name,
        mimeType: FILM.mimeType,
        buffer: Buffer.from('\0\0\0\x18ftypmp42'),
      }
      const answer = await request.post(url, { multipart: { ...fields, file } })
      expect(answer.ok()).toBe(true)
      pending.set('1', { id: upload?.id, eventId: '1', name: 'completed', payload: {} })

      await page.goto(page.url())
      await expect(exercise(page, BENCH)).toContainText('Подход 2')
      await expect(exercise(page, BENCH)).toContainText('Загружено')
      expect(pending.size).toBe(0)
      await press(page, BENCH, 'Выполнено')
      await expect
        .poll(() => readResults(page, client))
        .toMatchObject([{ attachments: [{ setNumber: 2 }] }])
    })
  })
}

test.describe('the film at the start', () => {
  test.use({ platform: 'iphone' })

  test('plays over the first page, and leaves it', async ({ page, shell }) => {
    const loading = page.waitForResponse(/\.mp4$/)
    await shell.launch()
    expect((await loading).ok()).toBe(true)
    await expect(page.locator('video')).toHaveCount(0)
    await page.getByRole('button', { name: 'Войти' }).click({ trial: true })
  })
})
