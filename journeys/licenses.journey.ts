import type { Page } from '@playwright/test'

import { expect, test } from './support/journey'
import { signIn } from './support/signIn'

const TITLE = 'Открытые лицензии'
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
  for (const path of ['/terms', '/licenses', '/join/marina', '/invite/polina']) {
    await openFromFooter(path)
  }
  await expect(source(page)).toHaveText('Все снимки исходного кода')
  await expect(source(page)).toHaveAttribute('href', /\/tags$/)

  const others = page.getByRole('heading', { name: 'Лицензии других компонентов' })
  await page.request.post('/_control/outage', { data: { api: true } })
  await page.route('/licenses.json', (route) => route.abort(), { times: 1 })
  await others.click()
  await page.getByRole('button', { name: 'Повторить' }).click()
  // From scripts, the workers' too, from stylesheets, and from what they bring along.
  for (const name of ['vue-router', '@firebase/messaging', 'tailwindcss', 'heebo', 'zxing-wasm']) {
    await expect(page.getByText(new RegExp(`${name} \\d`)).first()).toBeVisible()
  }
  await page.getByText(/^@firebase\/app/).click()
  await expect(page.getByText('TERMS AND CONDITIONS FOR USE').first()).toBeVisible()
  expect(await page.evaluate(() => document.documentElement.scrollWidth)).toBe(390)

  await page.request.post('/_control/outage', { data: { api: false } })
  await signIn(page, 'client@palvano.test')
  await openFromFooter('/c/profile')
})

const SHELLS = {
  Android: { userAgent: 'Android', bridge: { androidBridge: {} } },
  iPhone: { userAgent: 'iPhone', bridge: { webkit: { messageHandlers: { bridge: {} } } } },
}

for (const [shell, { userAgent, bridge }] of Object.entries(SHELLS)) {
  test.describe(shell, () => {
    test.use({ userAgent })

    test('an installed application leads to the source of its version', async ({
      page,
      isMobile,
    }) => {
      test.skip(!isMobile, 'it is installed on phones')
      let getVersion: () => unknown
      await page.exposeFunction('callPlugin', async (plugin: string, method: string) => {
        if (`${plugin}.${method}` !== 'App.getInfo') throw new Error(`No ${plugin}.${method}`)
        return { version: await getVersion() }
      })
      await page.addInitScript((parts) => {
        const nativePromise: unknown = Reflect.get(window, 'callPlugin')
        const Capacitor = { isNativePlatform: () => true, nativePromise }
        Object.assign(window, parts, { Capacitor })
      }, bridge)

      for (const answer of [
        () => '1.4.2-beta',
        () => new Promise(() => undefined),
        () => Promise.reject(new Error('Not implemented')),
      ]) {
        getVersion = answer
        await page.goto('/licenses')
        await expect(source(page)).toHaveText('Все снимки исходного кода')
      }
      getVersion = () => '1.4.2'
      await page.reload()
      await expect(source(page)).toHaveText('Исходный код для версии 1.4.2')
      await expect(source(page)).toHaveAttribute('href', /\/tree\/android-1\.4\.2$/)
      await page.getByRole('heading', { name: 'Лицензии других компонентов' }).click()
      await expect(page.getByText(/vue-router \d/)).toBeVisible()
    })
  })
}
