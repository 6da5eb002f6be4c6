/*
 * Checks that the pictures on the public page follow the scroll position in both directions.
 * `leadTo` brings a section to a given share, and the counter and texts must then show that
 * moment. The state must also return after a reload and after the back button.
 */
import type { Page } from '@playwright/test'

import { expect, test } from './support/journey'

/** Scrolls through a share, from 0 to 1, of the section with this heading. */
const leadTo = (page: Page, heading: string, share: number): Promise<void> =>
  page
    .locator('section')
    .filter({ has: page.getByRole('heading', { name: heading, level: 2 }) })
    .evaluate((section, share) => {
      const { top, height } = section.getBoundingClientRect()
      // The distance to scroll while the section fills the window: with a height of 2400 and a
      // window of 800 it is 1600, so a share of 0.4 leaves 640 pixels above the window.
      const way = height - innerHeight
      scrollTo({ top: scrollY + top + share * way, behavior: 'instant' })
    }, share)

test('the pictures of the public page go where the visitor leads them', async ({ page }) => {
  const alerts = page.getByRole('heading', { name: 'Требует внимания' })
  await page.goto('/about/')
  await expect(alerts).toHaveText('Требует внимания · 0')

  await leadTo(page, 'Собирай программу', 0.4)
  await expect(page.getByText('ОБЪЁМ 17 sets')).toBeInViewport()
  await leadTo(page, 'Сразу видно', 0.6)
  await expect(alerts).toHaveText('Требует внимания · 3')
  await expect(alerts).toBeInViewport()
  await expect(page.getByText('ОБЪЁМ 35 sets')).toBeAttached()

  await page.reload()
  await expect(alerts).toHaveText('Требует внимания · 3')
  await page.getByRole('link', { name: 'Создать кабинет →' }).click()
  await expect(page.getByRole('button', { name: 'Зарегистрироваться' })).toBeEnabled()
  await page.goBack()
  await expect(alerts).toHaveText('Требует внимания · 5')

  await leadTo(page, 'Собирай программу', 0)
  await expect(alerts).toHaveText('Требует внимания · 0')
  await expect(page.getByText('добавь упражнение…')).toBeAttached()
})
