/*
 * Drives the screens for a client's tables: one function uploads a CSV file made in memory, the
 * other picks a table by its title.
 */
import type { Page } from '@playwright/test'

/** Uploads a client's table on another page, while the program stays open. */
export async function uploadTable(page: Page, title: string, csv: string): Promise<void> {
  await page.getByRole('button', { name: 'Ещё', exact: true }).click()
  const dialog = page.getByRole('dialog', { name: 'Загрузить файл' })
  const file = { name: `${title}.csv`, mimeType: 'text/csv', buffer: Buffer.from(csv) }
  await dialog.locator('input[type="file"]').setInputFiles(file)
  await dialog.getByRole('button', { name: 'Сохранить' }).click()
  // Returning earlier would let the next step run while the dialog still covers the page.
  await dialog.waitFor({ state: 'hidden' })
}

export async function chooseTable(page: Page, title: string): Promise<void> {
  await page.getByRole('combobox', { name: 'Таблица клиента' }).click()
  await page.getByRole('option', { name: title }).click()
}
