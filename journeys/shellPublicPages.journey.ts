/*
 * Opens public links in both signed-out and signed-in shells on each platform of SHELLS, and
 * follows the home link. Signed out, it ends at the sign-in heading; with a trainer's session
 * kept, each of the four paths ends at the greeting.
 */
import { expect, SHELLS, test } from './support/shell'

const SITE = 'https://app.palvano.example'

for (const platform of SHELLS) {
  test.describe(platform, () => {
    test.use({ platform })

    test('public pages that a link opens lead home', async ({ page, shell, signIn }) => {
      const home = page.getByRole('link', { name: '← На главную' })
      await shell.launch(`${SITE}/invite/zhanna`)
      await expect(page.getByRole('heading', { name: 'Ссылка больше не активна' })).toBeVisible()
      await home.click()
      await expect(page.getByRole('heading', { name: 'Войти в Palvano' })).toBeVisible()

      await shell.keepSignedIn(await signIn('trainer'))
      for (const path of [
        '/join/marina',
        '/invite/zhanna',
        '/account-deletion/confirmed',
        '/account-deletion/status',
      ]) {
        await shell.launch(SITE + path)
        await home.click()
        // Only the first letters are compared, so «Доброе» and «Добрый» both pass.
        await expect(page.getByRole('heading', { level: 1, name: /^Добр/ })).toBeVisible()
      }
    })
  })
}
