/*
 * Checks what happens around the application's pages: documents and messengers that open
 * elsewhere, an image saved on the phone, links that arrive from outside, and restarts by the
 * system. `shell.answer` sets what a plugin call returns and has to come before the step that
 * makes the call. `shell.relaunch` stands for the system ending the application and starting it
 * again, optionally with the result of a plugin call that was pending.
 */
import { expect, SHELLS, test } from './support/shell'
import { SignInWindow } from './support/shellSignIn'

const SITE = 'https://app.palvano.example'
const PHOTO =
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg=='

for (const platform of SHELLS) {
  test.describe(platform, () => {
    test.use({ platform })

    test('what a form refers to opens over it, and a messenger in the system', async ({
      page,
      shell,
      signIn,
    }) => {
      await shell.launch()
      await page.goto('/invite/polina')
      await page.getByLabel('Email').fill('polina@mail.test')
      await page.getByRole('link', { name: 'Политикой конфиденциальности' }).first().click()
      await expect.poll(() => shell.callsOf('Browser.open')).toEqual([{ url: `${SITE}/privacy` }])
      // The typed address survives only if the form was never left.
      await expect(page.getByLabel('Email')).toHaveValue('polina@mail.test')

      const client = await signIn('client')
      // Disconnected beforehand, because the button to connect is needed below.
      await client.post('my/telegram/disconnect')
      await shell.keepSignedIn(client)
      await shell.launch()
      await page.goto('/c/profile')
      await page.getByRole('button', { name: /^Telegram/ }).click()
      await page.getByRole('button', { name: 'Подключить Telegram' }).click()
      await expect
        .poll(() => shell.openedOutside)
        .toEqual([expect.stringMatching(/\/telegram-bot\//)])
      await expect(page.getByText('Браузер не открыл Telegram')).toBeHidden()
    })

    test('the code of a link is saved on the phone', async ({ page, shell, signIn }) => {
      shell.answer('Media.getAlbumsPath', () => ({ path: '/pictures' }))
      shell.answer('Media.getAlbums', () => ({ albums: [] }))
      // Refuses names with a slash, which would point into a folder. The title below contains one,
      // so saving succeeds only if the application changes the name first.
      shell.answer('Media.savePhoto', ({ fileName }) => {
        if (String(fileName).includes('/')) throw new Error('Copy file not found')
        return { filePath: '/pictures/Palvano/1.png' }
      })
      shell.answer('PalvanoFiles.shareBytes', () => ({ shared: true }))
      const trainer = await signIn('trainer')
      await trainer.post('onboarding-links', { title: 'Зал/онлайн', maxUses: 1, expiryDays: 7 })
      await shell.keepSignedIn(trainer)
      await shell.launch()
      await page.goto('/onboarding-links')
      await page.getByRole('button', { name: /^QR-код.*Зал/ }).click()
      await page.getByRole('button', { name: 'Скачать PNG' }).click()
      // Android saves to the gallery through `Media`; the other platform hands the file over
      // through `PalvanoFiles.shareBytes`.
      const isAndroid = platform === 'android'
      await expect(page.getByText(isAndroid ? 'Сохранено в Галерею' : 'Файл передан')).toBeVisible()
    })

    test('what was followed stays behind when the system ends the application', async ({
      page,
      shell,
      signIn,
    }) => {
      const heading = (name: string) => page.getByRole('heading', { level: 1, name })
      await shell.keepSignedIn(await signIn('trainer'))
      await shell.launch(`${SITE}/exercises`)
      await expect(heading('Библиотека упражнений')).toBeVisible()
      await page.goto('/clients')
      await expect(heading('Клиенты')).toBeVisible()
      // A restart must show the page visited last and not follow the link of the first launch
      // again. The same is then checked for a notification.
      await shell.relaunch()
      await expect(heading('Клиенты')).toBeVisible()

      await shell.launch(undefined, { id: 'push-1', data: { actionUrl: '/exercises' } })
      await expect(heading('Библиотека упражнений')).toBeVisible()
      await page.goto('/programs')
      await expect(heading('Программы')).toBeVisible()
      await shell.relaunch()
      await expect(heading('Программы')).toBeVisible()
    })
  })
}

test('a link from a letter ends a sign-in that waits', async ({
  page,
  shell,
  request,
  browser,
}) => {
  await shell.launch()
  const signIn = page.getByRole('button', { name: 'Войти', exact: true })
  // The sign-in is left unfinished in its window, so the button can be enabled again only because
  // the link arrived.
  const window = await SignInWindow.open({ page, shell, request, browser }, () => signIn.click())
  await shell.tell('App.appUrlOpen', { url: `${SITE}/?verified=1` })
  await expect(signIn).toBeEnabled()
  await window.page.close()
})

test('a photo comes back to its check-in when the system ends the application behind the camera', async ({
  page,
  shell,
  signIn,
}) => {
  // The promise never settles, as when the system ends the application before the camera has
  // answered.
  shell.answer('Camera.getPhoto', () => new Promise(() => undefined))
  await shell.keepSignedIn(await signIn('client'))
  await shell.launch()
  await page.getByRole('button', { name: /^Чек-ин до/ }).click()
  await expect(page.getByLabel('Вес утром натощак')).toBeFocused()
  await page.keyboard.type('72,5')
  // A double tap must go one step ahead: two steps would skip the measurements that are expected
  // next.
  await page.getByRole('button', { name: 'Далее' }).dblclick()
  await expect(page.getByRole('heading', { name: 'Замеры' })).toBeVisible()
  await page.getByRole('button', { name: 'Далее' }).click()
  await page.getByRole('button', { name: 'Загрузить фото: Спереди' }).click()
  // The restart may come only after the camera was called, or there would be no check-in waiting
  // for the photo.
  await expect.poll(() => shell.callsOf('Camera.getPhoto')).toHaveLength(1)
  // The photo comes with the start and not as the answer to the call, so the application has to
  // find the check-in and the place of the photo from what it stored before.
  await shell.relaunch({
    pluginId: 'Camera',
    methodName: 'getPhoto',
    success: true,
    data: { base64String: PHOTO, format: 'png' },
  })
  await expect(page.getByAltText('Спереди')).toBeVisible()
})
