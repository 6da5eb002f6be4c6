/*
 * Removes a client on the server while their page is offline with an unsent workout, then checks
 * what they see once reconnected. Both tests share the two helpers: one performs the removal, the
 * other expects the notice, the unsent workout and a bounded number of requests. The same course
 * is run in a browser with two tabs and in every shell platform.
 */
import type { APIRequestContext, Page } from '@playwright/test'

import { readBody } from './support/answers'
import { expect } from './support/journey'
import type { Session } from './support/session'
import { SHELLS, test as inShell } from './support/shell'
import { test } from './support/signedIn'
import { beginToday, BENCH, exercise, press, startWorkout } from './support/workout'

const notice = (page: Page) => page.getByRole('heading', { name: 'Сейчас у вас нет тренера' })

/** Removes the client while they are training offline. */
async function removeClient(page: Page, client: Session, trainer: Session): Promise<void> {
  const { clientId } = await readBody<{ clientId: string }>(client.get('auth/me'))
  // The order matters: the set is marked offline so that it waits in the queue, and the client is
  // deleted before the connection returns, so the page finds out only on reconnecting.
  await page.context().setOffline(true)
  await press(page, BENCH, 'Выполнено')
  await expect(exercise(page, BENCH)).toContainText('В очереди')
  expect((await trainer.delete(`clients/${clientId}`)).status()).toBe(204)
  await page.context().setOffline(false)
}

async function expectNoTrainer(page: Page, request: APIRequestContext): Promise<void> {
  await expect(notice(page)).toBeVisible({ timeout: 60_000 })
  await expect(page.getByText('Не отправлено: 1 тренировка')).toBeVisible()
  await page.reload()
  await expect(notice(page)).toBeVisible()
  const path = '*/trainers/register-self'
  const asked = await readBody<unknown[]>(request.get('/_control/requests', { params: { path } }))
  // Up to eight requests pass, those after the reload included; a page that kept retrying would
  // exceed that.
  expect(asked.length).toBeLessThan(9)
}

test('a client whom the trainer has removed learns it in every tab, and nobody asks without end', async ({
  page,
  context,
  request,
  signIn,
}) => {
  await startWorkout(page)
  const other = await context.newPage()
  await other.goto('/c/progress')
  await expect(other.getByRole('heading', { level: 1 })).toBeVisible()
  await removeClient(page, await signIn('client'), await signIn('trainer'))
  await expectNoTrainer(page, request)
  await other.reload()
  await expect(notice(other)).toBeVisible()

  await page.getByRole('link', { name: 'Написать в поддержку' }).click()
  await expect(page.getByRole('link', { name: /^@/ })).toBeVisible()
  await expect(page.getByRole('link', { name: /.@/ })).toBeVisible()
  // A hidden button is also reported while the page is loading, so the network has to settle
  // first.
  await page.waitForLoadState('networkidle')
  await expect(page.getByRole('button', { name: 'Написать в поддержку' })).toBeHidden()
  await page.getByRole('link', { name: 'На главную' }).click()
  await expect(notice(page)).toBeVisible()
  await page.getByRole('button', { name: 'Выйти' }).click()
  await page.waitForURL(/\/welcome/)
})

for (const platform of SHELLS) {
  inShell.describe(platform, () => {
    inShell.use({ platform })
    inShell('so they do in a shell', async ({ page, shell, request, signIn }) => {
      await shell.keepSignedIn(await signIn('client'))
      await shell.launch()
      await beginToday(page)
      await removeClient(page, await signIn('client'), await signIn('trainer'))
      await expectNoTrainer(page, request)
      // A second launch takes the place of a reload: the notice must come back after a restart
      // too.
      await shell.launch()
      await expect(notice(page)).toBeVisible()
      await page.getByRole('button', { name: 'Выйти' }).click()
      // Signing out in a shell ends at the sign-in heading, whereas the browser test ends at the
      // welcome address.
      await expect(page.getByRole('heading', { name: 'Войти в Palvano' })).toBeVisible()
    })
  })
}
