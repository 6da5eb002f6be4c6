import type { Page } from '@playwright/test'

/** Opens a section of the progress page: from tabs or, on phones, from a list. */
export async function openSection(page: Page, name: string): Promise<void> {
  await page.getByRole('heading', { name: 'Прогресс', level: 1 }).waitFor()
  const list = page.getByLabel('Раздел прогресса')
  if (await list.isVisible()) {
    await list.click()
    await page.getByRole('option', { name }).click()
  } else await page.getByRole('button', { name, exact: true }).click()
}
