/*
 * Checks that addresses outside the application go to the `Browser.open` plugin call while the
 * application itself stays on its page. The shell records plugin calls in `shell.calls`, which the
 * tests read through `callsOf`.
 */
import { expect, SHELLS, test } from './support/shell'

for (const platform of SHELLS) {
  test.describe(platform, () => {
    test.use({ platform })

    test('the page about Palvano opens over the application', async ({ page, shell, signIn }) => {
      const url = 'https://app.palvano.example/about/?utm_source=vk'
      await shell.keepSignedIn(await signIn('trainer'))
      // The same address arrives first as a link, then as the data of a notification.
      for (const launch of [
        () => shell.launch(url),
        () => shell.launch(undefined, { data: { actionUrl: url } }),
      ]) {
        // Empties the shared record in place; otherwise the second round would find two calls and
        // the comparison with one would fail.
        shell.calls.length = 0
        await launch()
        await expect.poll(() => shell.callsOf('Browser.open')).toEqual([{ url }])
        await expect(page.getByRole('heading', { level: 1, name: /^Добр/ })).toBeVisible()
      }
    })

    test('so does another site that news lead to', async ({ page, shell, signIn }) => {
      const url = 'https://example.com/video'
      const action = { label: 'Смотреть', url, isExternal: true }
      const news = {
        id: '1',
        attemptId: crypto.randomUUID(),
        title: 'Новое',
        body: 'Коротко',
        images: [],
        action,
      }
      const claim = '**/in-app-announcements/claim?*'
      await page.route(claim, (route) => route.fulfill({ json: news }), { times: 1 })
      await shell.keepSignedIn(await signIn('client'))
      await shell.launch()
      await page.getByRole('link', { name: 'Смотреть' }).click()
      await expect.poll(() => shell.callsOf('Browser.open')).toEqual([{ url }])
      await expect(page.getByRole('dialog', { name: 'Новое' })).toBeHidden()
      // A second page would mean that the link had also opened a browser tab.
      expect(page.context().pages()).toHaveLength(1)
    })
  })
}
