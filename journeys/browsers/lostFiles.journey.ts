/*
 * Lets the service fail requests for scripts or a stylesheet and checks that people still reach
 * the page. Each test sets its fault before the step that requests the file, and `times` limits
 * the failures, so that a later request succeeds.
 */
import { test } from './browser'
import { waitUntil } from './place'

test('after the sign-in’s script was lost, people get in with one more press', async ({
  tab,
  driver,
  request,
}) => {
  const fault = { path: '/assets/sign-in-*', status: 404, times: 1 }
  await request.post('/_control/faults', { data: fault })
  await tab.open('/welcome')
  // Marks the window object. A newly loaded document lacks the mark, which tells it from the first
  // page even if both look the same.
  await driver.evaluate('(window.isFirstPage = true)')
  const signIn = tab.getByRole('button', { name: 'Войти' })
  await signIn.click()
  // Gives undefined instead of false, because `waitUntil` takes any other value as its answer.
  const isNew = async () => ((await driver.evaluate('!window.isFirstPage')) ? true : undefined)
  await waitUntil('the press has opened a page', isNew)
  await signIn.click() // Safari has opened the sign-in already, where the press does no harm
  await tab.getByLabel('Email').waitFor()
})

test('a stylesheet that was lost is requested once more', async ({ tab, driver, request }) => {
  const fault = { path: '/assets/index-*.css', status: 404, times: 1 }
  await request.post('/_control/faults', { data: fault })
  await tab.open('/privacy')
  const readFont = () => driver.evaluate('getComputedStyle(document.body).fontFamily')
  const isStyled = async () =>
    String(await readFont()).includes('Commissioner') ? true : undefined
  await waitUntil('the page has its look', isStyled)
})

test('a page whose files were lost opens as soon as they are there', async ({ tab, request }) => {
  await tab.open('/welcome')
  const terms = tab.getByRole('link', { name: 'Оферта' })
  await terms.waitFor()
  // Set only after the link shows, so that the scripts needed to get this far don't use up the
  // five failures.
  const fault = { path: '/assets/*.js', status: 404, times: 5 }
  await request.post('/_control/faults', { data: fault })
  await terms.click()
  await tab.getByRole('heading', { name: /ДОГОВОР/i }).waitFor()
})
