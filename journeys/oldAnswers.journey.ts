/*
 * Makes sure that a client who was once told there is no active program does not meet that
 * outdated answer on a later visit. Before each test, an injected fault answers the program
 * request with an empty list, the page shows the denial, and the fault is then removed. Both tests
 * start from that state and reload, one with a slow answer and the other with the API down.
 */
import type { APIRequestContext } from '@playwright/test'

import { expect, test } from './support/journey'
import { signIn } from './support/signIn'

const addFault = (request: APIRequestContext, fault: object) =>
  request.post('/_control/faults', { data: fault })

const DENIAL = 'Нет активной программы'
const PROGRAMS = { method: 'GET', path: '/api/v1.0/my/program' }

test.beforeEach(async ({ page, request }) => {
  await signIn(page, 'client@palvano.test')
  await addFault(request, { ...PROGRAMS, status: 200, body: [] })
  await page.goto('/c/training')
  await expect(page.getByText(DENIAL)).toBeVisible()
  await request.delete('/_control/faults') // the trainer activates the program
})

test('who opens the application again is never told from memory that there is no program', async ({
  page,
  request,
}) => {
  await addFault(request, { ...PROGRAMS, delayMs: 2000 })
  // The script is added only now, so it runs in the reloaded document and not in the one that
  // rightly showed the denial. Watching every DOM change also catches a text that is replaced a
  // moment later, which a check at the end would miss.
  await page.addInitScript((denial) => {
    const look = (): void => {
      if (document.body?.innerText.includes(denial)) sessionStorage.setItem('denied', 'yes')
    }
    new MutationObserver(look).observe(document, { childList: true, subtree: true })
  }, DENIAL)
  await page.reload()
  await expect(page.getByRole('heading', { name: 'Выберите тренировку' })).toBeVisible()
  expect(await page.evaluate(() => sessionStorage.getItem('denied'))).toBeNull()
})

test('nor during an outage', async ({ page, request }) => {
  await request.post('/_control/outage', { data: { api: true } })
  await page.reload()
  await expect(page.getByText('Не удалось загрузить тренировки')).toBeVisible()
  await expect(page.getByText(DENIAL)).toBeHidden()
})
