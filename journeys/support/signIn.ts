import type { Page } from '@playwright/test'

import { PASSWORD, Session } from './session'

/** Call this on a page with the sign-in button. */
export async function signInByHand(page: Page, email: string): Promise<void> {
  await page.getByRole('button', { name: 'Войти' }).click()
  await page.getByLabel('Email').fill(email)
  await page.getByLabel('Пароль').fill(PASSWORD)
  await page.getByRole('button', { name: 'Войти' }).click()
}

/** Opens the first page of a person's area. */
export async function signIn(page: Page, email: string): Promise<void> {
  const context = page.context()
  const { origins } = await context.storageState()
  const wasSignedOut = origins.some(({ localStorage }) =>
    localStorage.some(({ name }) => name === 'palvano.auth.signed-out'),
  )
  // Faster than the form, which is necessary only after a sign-out.
  if (!wasSignedOut) await Session.start(context.request, email)
  await page.goto('/welcome')
  if (wasSignedOut) await signInByHand(page, email)
  await page.waitForURL(({ pathname }) => pathname === '/' || pathname === '/c')
  await page.locator('main').waitFor()
}

/** Closes the offer of a tour, which covers a new trainer's first page. */
export const skipTour = (page: Page): Promise<void> =>
  page.getByRole('button', { name: 'Пропустить', exact: true }).click()

export async function signOut(page: Page): Promise<void> {
  const isPhone = (page.viewportSize()?.width ?? 0) < 1024
  if (isPhone) await page.getByRole('navigation').getByRole('button', { name: 'Ещё' }).click()
  await page.getByRole('button', { name: /^Выйти/ }).click()
}
