/*
 * Checks, for each platform in `SHELLS`, where the application starts: on the last page, on the
 * page of a link, or on an error page when its script can't be loaded. The session is stored
 * before the first `shell.launch`, and each further launch starts from what the earlier ones left
 * behind.
 */
import { expect, SHELLS, test } from './support/shell'

for (const platform of SHELLS) {
  test.describe(platform, () => {
    test.use({ platform })

    test('the last page comes back, unless a link leads elsewhere or nothing starts', async ({
      page,
      shell,
      signIn,
    }) => {
      const heading = (name: string) => page.getByRole('heading', { level: 1, name })
      await shell.keepSignedIn(await signIn('trainer'))
      await shell.launch()
      await page.getByRole('link', { name: 'Клиенты' }).first().click()
      await expect(heading('Клиенты')).toBeVisible()

      await shell.launch()
      await expect(heading('Клиенты')).toBeVisible()
      // One call for each of the two launches so far.
      await expect.poll(() => shell.callsOf('SplashScreen.hide')).toHaveLength(2)

      await shell.launch('https://app.palvano.example/exercises')
      await expect(heading('Библиотека упражнений')).toBeVisible()
      await shell.tell('App.appUrlOpen', { url: 'palvano://programs?tab=archive' })
      await expect(heading('Программы')).toBeVisible()
      // Opening the root must lead back to the page that the link opened, not to the start page.
      await page.goto('/')
      await expect(heading('Программы')).toBeVisible()

      await page.route('**/assets/index-*.js', (route) => route.fulfill({ status: 404 }))
      await shell.launch()
      await expect(heading('Не удалось загрузить приложение')).toBeVisible()
      // The script in index.html hides the splash screen, since the application didn't start.
      await expect.poll(() => shell.callsOf('SplashScreen.hide').at(-1)).toEqual({})
    })
  })
}
