import type { Page } from '@playwright/test'

import { Session } from './session'

/** Opens the first page of a person's area: the identity server knows them already. */
export async function signIn(page: Page, email: string): Promise<void> {
  await Session.start(page.context().request, email)
  await page.goto('/welcome')
  await page.waitForURL(({ pathname }) => pathname === '/' || pathname === '/c')
  await page.locator('main').waitFor()
}

export async function signOut(page: Page): Promise<void> {
  const isPhone = (page.viewportSize()?.width ?? 0) < 1024
  if (isPhone) await page.getByRole('navigation').getByRole('button', { name: 'Ещё' }).click()
  await page.getByRole('button', { name: /^Выйти/ }).click()
}
