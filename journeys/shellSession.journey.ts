import { expect, SHELLS, test } from './support/shell'
import { SignInWindow, signInToShell } from './support/shellSignIn'

for (const platform of SHELLS) {
  test.describe(platform, () => {
    test.use({ platform })

    test('people stay signed in until they sign out, also without a network', async ({
      page,
      shell,
      request,
      context,
    }) => {
      const fixtures = { page, shell, request }
      const welcome = page.getByRole('heading', { name: 'Войти в Palvano' })
      const home = page.getByRole('navigation').getByRole('link', { name: 'Главная' })
      await shell.launch()
      const window = await SignInWindow.open(fixtures, () =>
        page.getByRole('button', { name: 'Войти' }).click(),
      )
      await window.close()
      await expect(page.getByRole('button', { name: 'Войти' })).toBeEnabled()
      await expect(page.getByText('Сервис входа не ответил')).toBeHidden()

      await signInToShell(fixtures, 'client@palvano.test')
      await expect(home).toBeVisible()
      expect(shell.secureStorage.size).toBe(1)
      const kept = await page.evaluate(() => JSON.stringify({ ...localStorage, ...sessionStorage }))
      expect(kept).not.toContain('eyJ') // as every token begins

      await context.setOffline(true)
      await shell.launch()
      await expect(home).toBeVisible()
      await context.setOffline(false)
      await shell.launch()
      await expect(home).toBeVisible()

      await page.getByRole('button', { name: 'Выйти из аккаунта' }).click()
      await expect(welcome).toBeVisible()
      expect(shell.secureStorage.size).toBe(0)
      await shell.launch()
      await expect(welcome).toBeVisible()

      await signInToShell(fixtures, 'trainer@palvano.test')
      await expect(page.getByRole('link', { name: 'Клиенты' }).first()).toBeVisible()
    })
  })
}
