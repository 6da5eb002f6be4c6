/*
 * Follows the receipt of an account deletion into the phone's secure storage. A receipt left in
 * `localStorage` has to move there at the next launch, and the one of a new deletion has to be
 * written there and kept out of `localStorage`.
 */
import { PASSWORD } from './support/session'
import { expect, SHELLS, test } from './support/shell'

const KEY = 'account_deletion_receipt'

for (const platform of SHELLS) {
  test.describe(platform, () => {
    test.use({ platform })

    test('the receipt of a deletion lies in the phone’s secure storage, also an earlier one', async ({
      page,
      shell,
      signIn,
    }) => {
      const earlier = JSON.stringify({ idempotencyKey: 'key', recoverySecret: 's'.repeat(43) })
      await shell.keepSignedIn(await signIn('client'))
      await shell.launch()
      // Needs the first launch, since `localStorage` belongs to the origin of a loaded page; the
      // second launch then finds the receipt.
      await page.evaluate((text) => localStorage.setItem('palvano:account-deletion', text), earlier)
      await shell.launch()
      await expect.poll(() => shell.secureStorage.get(KEY)).toBe(earlier)

      await page.getByRole('link', { name: 'Профиль' }).first().click()
      await page.getByRole('button', { name: 'Удалить аккаунт' }).click()
      await page.getByRole('button', { name: 'Удалить аккаунт' }).last().click()
      const dialog = page.getByRole('dialog', { name: 'Удалить аккаунт' })
      await dialog.getByLabel('Пароль', { exact: true }).fill(PASSWORD)
      await dialog.getByRole('button', { name: 'Удалить аккаунт' }).click()
      await expect(page.getByLabel('Код удаления')).toHaveValue(/^[\w-]{43}$/)
      const code = await page.getByLabel('Код удаления').inputValue()
      expect(shell.secureStorage.get(KEY)).toContain(code)
      // Spreading turns the storage into a plain object, so the code is searched for under all its
      // keys.
      expect(await page.evaluate(() => JSON.stringify({ ...localStorage }))).not.toContain(code)
    })
  })
}
