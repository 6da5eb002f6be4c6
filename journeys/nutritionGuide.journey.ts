/*
 * Opens the nutrition guide as a trainer, jumps to one of its sections and leaves for the clients.
 */
import { expect, test } from './support/journey'
import { signIn } from './support/signIn'

test('a trainer looks something up in the nutrition guide', async ({ page }) => {
  await signIn(page, 'trainer@palvano.test')
  await page.goto('/nutrition-guide')
  await expect(page).toHaveTitle('Питание в Palvano · Palvano')
  const sections = page.getByRole('navigation', { name: 'Разделы справочника' })
  await expect(sections.getByRole('link')).toHaveCount(7)
  await sections.getByRole('link', { name: 'Соблюдение и сигналы' }).click()
  const section = page.getByRole('region', { name: 'Соблюдение и сигналы' })
  await expect(section.getByRole('heading')).toBeInViewport()
  // Checked along with the heading of the section: on a page that fits the screen, that heading
  // would be in view without any jump.
  await expect(page.getByRole('heading', { level: 1 })).not.toBeInViewport()
  // Takes back the jump to the section and stays in the guide.
  await page.goBack()
  await page.getByRole('link', { name: 'К клиентам' }).click()
  await expect(page.getByRole('heading', { level: 1, name: 'Клиенты' })).toBeVisible()
})
