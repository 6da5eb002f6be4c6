import type { Page } from '@playwright/test'

import { buildRelease } from './support/buildRelease'
import { expect, test } from './support/journey'
import { signIn } from './support/signIn'

test.use({ serviceWorkers: 'allow' })

const install = (page: Page) =>
  page.evaluate(async () => {
    const { buildId } = await (await fetch('/release.json')).json()
    const r = await navigator.serviceWorker.register('/sw.js?build=' + buildId, { scope: '/', updateViaCache: 'none' })
    const worker = r.installing ?? r.waiting ?? r.active
    if (!worker) throw new Error('none')
    while (worker.state !== 'activated') {
      if (worker.state === 'redundant') throw new Error('redundant')
      if (worker.state === 'installed') worker.postMessage({ type: 'SKIP_WAITING' })
      await new Promise((resolve) => setTimeout(resolve, 50))
    }
    while (navigator.serviceWorker.controller?.scriptURL !== worker.scriptURL) await new Promise((resolve) => setTimeout(resolve, 50))
  })

test('a release that can’t start gives way to its successor', async ({ page, request }) => {
  await signIn(page, 'client@palvano.test')
  await install(page)
  await page.reload()
  await page.locator('main').waitFor()
  const broken = await buildRelease({ firstCode: 'throw new Error("broken");' })
  await request.post('/_control/release', { data: { folder: broken } })
  await install(page)
  await page.reload()
  await expect(page.getByRole('heading', { name: 'Не удалось загрузить приложение' })).toBeVisible()
  await page.getByRole('button', { name: 'Перезагрузить' }).click()
  await expect(page.getByRole('heading', { name: 'Не удалось загрузить приложение' })).toBeVisible()
  const folder = await buildRelease()
  await request.post('/_control/release', { data: { folder } })
  await page.reload()
  await page.locator('main').waitFor()
})
