import type { Page } from '@playwright/test'

import { PASSWORD } from './session'

/** Signs in as people do, and waits for the first page of their area. */
export async function signIn(page: Page, email: string): Promise<void> {
  await page.goto('/welcome')
  await page.getByRole('button', { name: 'Войти' }).click()
  await page.getByLabel('Email').fill(email)
  await page.getByLabel('Пароль').fill(PASSWORD)
  await page.getByRole('button', { name: 'Войти' }).click()
  await page.waitForURL(({ pathname }) => pathname === '/' || pathname === '/c')
  await page.locator('main').waitFor()
}

export async function signOut(page: Page): Promise<void> {
  const isPhone = (page.viewportSize()?.width ?? 0) < 1024
  if (isPhone) await page.getByRole('navigation').getByRole('button', { name: 'Ещё' }).click()
  await page.getByRole('button', { name: /^Выйти/ }).click()
}
