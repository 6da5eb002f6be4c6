/*
 * Checks that the page with the licences can be reached from the footers, that its list of
 * components loads on demand, and that its link to the source suits the place where it runs. In a
 * browser the link leads to all snapshots; in an installed application it depends on the version
 * the shell reports.
 */
import type { Page } from '@playwright/test'

import { expect, test } from './support/journey'
import { SHELLS, test as inShell } from './support/shell'
import { signIn } from './support/signIn'

const TITLE = 'Открытые лицензии'
/**
 * Matches both wordings of the link, so the checks can tell them apart by text.
 */
const source = (page: Page) => page.getByRole('link', { name: /исходного кода$|^Исходный код/ })

test('whoever asks finds on what terms the parts of others are used', async ({
  page,
  isMobile,
}) => {
  test.skip(!isMobile, 'long words must fit into a phone')
  const openFromFooter = async (path: string) => {
    await page.goto(path)
    await page.getByRole('link', { name: TITLE }).click()
    await expect(page.getByRole('heading', { level: 1, name: TITLE })).toBeVisible()
  }
  // The last round leaves the licence page open, and the checks after the loop go on from there.
  for (const path of ['/terms', '/licenses', '/join/marina', '/invite/polina']) {
    await openFromFooter(path)
  }
  await expect(source(page)).toHaveText('Все снимки исходного кода')
  await expect(source(page)).toHaveAttribute('href', /\/tags$/)

  const others = page.getByRole('heading', { name: 'Лицензии других компонентов' })
  // The list must load even while the API is down.
  await page.request.post('/_control/outage', { data: { api: true } })
  // Only the first request for the list is aborted, so the repeat succeeds. This has to be in
  // place before the click that asks for it.
  await page.route('/licenses.json', (route) => route.abort(), { times: 1 })
  await others.click()
  await page.getByRole('button', { name: 'Повторить' }).click()
  // Packages from scripts, workers and stylesheets, and their dependencies.
  for (const name of ['vue-router', '@firebase/messaging', 'tailwindcss', 'heebo', 'zxing-wasm']) {
    await expect(page.getByText(new RegExp(`${name} \\d`)).first()).toBeVisible()
  }
  await page.getByText(/^@firebase\/app/).click()
  await expect(page.getByText('TERMS AND CONDITIONS FOR USE').first()).toBeVisible()
  // A greater width would mean that a long word pushes the page sideways.
  expect(await page.evaluate(() => document.documentElement.scrollWidth)).toBe(390)

  // Signing in needs the API again.
  await page.request.post('/_control/outage', { data: { api: false } })
  await signIn(page, 'client@palvano.test')
  await openFromFooter('/c/profile')
})

for (const platform of SHELLS) {
  inShell.describe(platform, () => {
    inShell.use({ platform })

    inShell(
      'an installed application leads to the source of its version',
      async ({ page, shell }) => {
        // A beta version, an answer that never comes and a failure all have to end at the link to
        // all snapshots.
        for (const answer of [
          () => ({ version: '1.4.2-beta' }),
          () => new Promise(() => undefined),
          () => Promise.reject(new Error('Not implemented')),
        ]) {
          shell.answer('App.getInfo', answer)
          await page.goto('/licenses')
          await expect(source(page)).toHaveText('Все снимки исходного кода')
        }
        // A plain version such as 1.4.2 appears in both the text and the address of the link. The
        // answer is set before the reload, since the page asks anew when it loads.
        shell.answer('App.getInfo', () => ({ version: '1.4.2' }))
        await page.reload()
        await expect(source(page)).toHaveText('Исходный код для версии 1.4.2')
        await expect(source(page)).toHaveAttribute('href', /\/tree\/android-1\.4\.2$/)
        await page.getByRole('heading', { name: 'Лицензии других компонентов' }).click()
        await expect(page.getByText(/vue-router \d/)).toBeVisible()
      },
    )
  })
}
