import { rm } from 'node:fs/promises'

import { buildRelease } from './support/buildRelease'
import { expect, test } from './support/journey'
import { signIn } from './support/signIn'

test('whoever is there when a new release comes gets it with the next section', async ({
  page,
  request,
}) => {
  await signIn(page, 'trainer@palvano.test')
  const folder = await buildRelease({ isAllNew: true })
  await request.post('/_control/release', { data: { folder } })
  await page.getByRole('link', { name: 'Программы' }).first().click()
  await expect(page.getByRole('heading', { level: 1, name: 'Программы' })).toBeVisible({
    timeout: 15_000, // a missing module is asked for three times first
  })
  await expect(page.locator('script[src*="/later-"]')).toHaveCount(1)
  await rm(folder, { recursive: true })
})
