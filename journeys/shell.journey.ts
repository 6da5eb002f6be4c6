import { expect, SHELLS, test } from './support/shell'

for (const platform of SHELLS) {
  test.describe(platform, () => {
    test.use({ platform })

    test('strangers find the welcome page', async ({ page, shell }) => {
      await shell.launch()
      await expect(page.getByRole('button', { name: 'Войти' })).toBeVisible()
    })
  })
}
