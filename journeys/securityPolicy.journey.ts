/*
 * Checks how the application behaves in the browser when a token can't be refreshed, when its
 * offline page is opened and when another site embeds it. Token lifetimes and refusals are set
 * through /_control.
 */
import { expect, test } from './support/journey'
import { openOtherSite } from './support/otherSite'
import { signIn } from './support/signIn'

const TRAINER = 'trainer@palvano.test'

// Violations of the policy by the application fail every journey, since browsers log them as errors.

test('a refresh that is refused is made good in a hidden frame', async ({ page, request }) => {
  // Has to come before signing in, so that the tokens issued then are short-lived and a refresh
  // falls within the test.
  await request.post(`/_control/accounts/${TRAINER}`, { data: { tokenSeconds: 63 } })
  await signIn(page, TRAINER)
  const refusal = { path: '/_auth/token', status: 400, body: { error: 'invalid_grant' }, times: 1 }
  // Set after the sign-in, which needs tokens itself. It holds for one request, so the attempt
  // from the hidden frame succeeds.
  await request.post('/_control/faults', { data: refusal })
  await page.waitForEvent('framenavigated', (frame) => frame.url().includes('/silent-sign-in.html'))
  await page.waitForResponse((answer) => answer.url().endsWith('/_auth/token') && answer.ok())
  await page.getByRole('link', { name: 'Клиенты' }).first().click()
  await expect(page.getByRole('heading', { level: 1, name: 'Клиенты' })).toBeVisible()
})

test('the offline page has the chosen theme, and its button tries again', async ({ page }) => {
  // An init script runs before those of the page, so the theme is stored when the page looks for
  // it.
  await page.addInitScript(() => localStorage.setItem('palvano-theme', 'dark'))
  await page.goto('/offline.html')
  await expect(page.locator('html')).toHaveAttribute('data-theme', 'dark')
  // Starts listening before the click, since a quick reload could otherwise finish unnoticed.
  const reload = page.waitForEvent('load')
  await page.getByRole('button', { name: 'Повторить' }).click()
  await reload
})

test('no other site can frame the application', async ({ context, baseURL }) => {
  const site = await context.newPage()
  await openOtherSite(site, `<iframe src="${baseURL}/welcome"></iframe>`)
  // The first frame is the page itself, the second the embedded one, where Chromium shows an error
  // page in place of a blocked address.
  await expect.poll(() => site.frames()[1]?.url()).toMatch(/^chrome-error:/)
})
