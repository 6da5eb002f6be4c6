import { expect, SHELLS, test } from './support/shell'

for (const platform of SHELLS) {
  test.describe(platform, () => {
    test.use({ platform })

    test('the page about Palvano opens over the application', async ({ page, shell, signIn }) => {
      const url = 'https://app.palvano.example/about/?utm_source=vk'
      await shell.keepSignedIn(await signIn('trainer'))
      for (const launch of [
        () => shell.launch(url),
        () => shell.launch(undefined, { data: { actionUrl: url } }),
      ]) {
        shell.calls.length = 0
        await launch()
        await expect.poll(() => shell.callsOf('Browser.open')).toEqual([{ url }])
        await expect(page.getByRole('heading', { level: 1, name: /^Добр/ })).toBeVisible()
      }
    })
  })
}
