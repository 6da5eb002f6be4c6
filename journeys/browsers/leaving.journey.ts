import { readBody } from '../support/answers'
import { BENCH, CLIENT } from '../support/workout'
import { expect, signIn, test } from './browser'

test.use({ viewport: { width: 390, height: 844 } })

test('a page that is left while it reads keeps nothing from the next one', async ({ tab }) => {
  await signIn(tab, CLIENT)
  // Repeated, since the fault depended on the requests running at that moment.
  for (let visit = 1; visit <= 3; visit += 1) {
    await tab.getByRole('heading', { name: /^Добр/ }).waitFor()
    await tab.open('/c/profile')
    await tab.open('/c')
  }
  await tab.getByRole('button', { name: 'Начать тренировку' }).waitFor()
})

test('a set that is recorded while its page is left is sent', async ({ tab, driver, request }) => {
  await signIn(tab, CLIENT)
  await tab.getByRole('button', { name: 'Начать тренировку' }).click()
  const bench = tab.getByRole('article').having(tab.getByRole('heading', { name: BENCH }))
  await bench.getByLabel('Подход 1, вес, кг').fill('32,5')
  // Runs in the page, since a driver is too slow to leave it while the set is being stored.
  await driver.evaluate(`(() => {
    const buttons = [...document.querySelectorAll('article button')]
    buttons.find(({ textContent }) => textContent.trim() === 'Выполнено').click()
    setTimeout(() => location.assign('/c/profile'), 10)
  })()`)
  const path = '/_control/requests?path=/api/v1.0/my/workout-results'
  // The next page checks the queue every 30 seconds.
  await expect
    .poll(() => readBody(request.get(path)), { timeout: 60_000 })
    .toMatchObject([{ method: 'POST', status: 201 }])
})
