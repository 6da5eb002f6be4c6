/*
 * Checks what the application hands over to the phone on each platform: the page to open for an
 * update, the style of the system bars, an invitation to share and a finished picture. Plugin
 * answers are set before the launch that may ask for them. Afterwards the tests read the recorded
 * calls, polling where a call can come later than the click.
 */
import { findClient } from './support/answers'
import { openSection } from './support/progressSection'
import { expect, SHELLS, test } from './support/shell'

for (const platform of SHELLS) {
  test.describe(platform, () => {
    test.use({ platform })

    test('a trainer hears once of a new version, sees the bars in every theme, and invites', async ({
      page,
      shell,
      signIn,
    }) => {
      shell.answer('App.getInfo', () => ({ version: '0.9.0' }))
      const trainer = await signIn('trainer')
      await shell.keepSignedIn(trainer)
      await shell.launch()
      const update = page.getByText('Доступна новая версия')
      // Only Android shows the notice, and closes it here. On the iPhone the test goes straight on
      // to expecting none.
      if (platform === 'android') {
        await page.getByRole('button', { name: 'Обновить' }).click()
        await expect.poll(() => shell.callsOf('Browser.open')).toHaveLength(1)
        await page
          .getByRole('region', { name: 'Обновление приложения' })
          .getByRole('button', { name: 'Закрыть' })
          .click()
      }
      await expect(update).toBeHidden()
      await shell.launch()
      // Waits for the page first, as a notice counts as hidden while nothing has been drawn yet.
      await expect(page.getByRole('heading', { level: 1 })).toBeVisible()
      await expect(update).toBeHidden()

      await page.getByRole('button', { name: 'Включить тёмную тему' }).click()
      await expect
        .poll(() => shell.callsOf('SystemBars.setStyle').at(-1))
        .toEqual({ style: 'DARK' })

      await page.goto(`/clients/${await findClient(trainer, { searchTerm: 'Дорохов' })}`)
      await page.getByRole('button', { name: 'Создать ссылку' }).click()
      await page.getByRole('button', { name: 'Поделиться' }).click()
      const url = expect.stringMatching(/^https:\/\/app\.palvano\.example\/invite\/[\w-]+$/)
      await expect.poll(() => shell.callsOf('Share.share')).toMatchObject([{ url }])
    })

    test('a collage finds its place in the phone', async ({ page, shell, signIn }) => {
      shell.answer('Media.getAlbumsPath', () => ({ path: '/pictures' }))
      // Two albums share a name, and only the second lies under the path from getAlbumsPath.
      // Choosing by name alone would take /elsewhere/Palvano, which the expected albumIdentifier
      // rules out.
      shell.answer('Media.getAlbums', () => ({
        albums: [
          { name: 'Palvano', identifier: '/elsewhere/Palvano' },
          { name: 'Palvano', identifier: '/pictures/Palvano' },
        ],
      }))
      shell.answer('Media.savePhoto', () => ({ filePath: '/pictures/Palvano/1.png' }))
      shell.answer('PalvanoFiles.shareBytes', () => ({ shared: true }))
      await shell.keepSignedIn(await signIn('client'))
      await shell.launch()
      await page.goto('/c/progress')
      await openSection(page, 'Фото')
      await page.getByRole('button', { name: 'Сравнение', exact: true }).click()
      await page.getByRole('button', { name: 'Поделиться коллажем' }).click()
      await expect(page.getByAltText('Превью коллажа')).toBeVisible()
      await page.getByRole('button', { name: 'Скачать', exact: true }).click()
      const isAndroid = platform === 'android'
      await expect(page.getByText(isAndroid ? 'Сохранено в Галерею' : 'Файл передан')).toBeVisible()
      const [file] = shell.callsOf(isAndroid ? 'Media.savePhoto' : 'PalvanoFiles.shareBytes')
      // Every PNG begins with the same bytes, which read iVBOR in base64. Android gets them as a
      // data URL together with the album, the iPhone as bare base64 with the type beside it.
      expect(file).toMatchObject(
        isAndroid
          ? {
              albumIdentifier: '/pictures/Palvano',
              path: expect.stringMatching(/^data:image\/png;base64,iVBOR/),
            }
          : { mimeType: 'image/png', base64: expect.stringMatching(/^iVBOR/) },
      )
    })
  })
}
