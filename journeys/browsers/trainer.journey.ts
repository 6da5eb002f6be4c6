/*
 * Plays a trainer's day in a desktop window, with full and with sparse answers: feedback on a
 * waiting check-in, then a look at another client's weight and program. The waits between the
 * steps hold the next press until the page has reacted.
 */
import { BENCH } from '../support/workout'
import { signIn, test, testDay } from './browser'

test.use({ viewport: { width: 1280, height: 800 } })

testDay('a trainer looks after a client', async ({ tab }) => {
  const button = (name: string | RegExp) => tab.getByRole('button', { name, exact: true })
  const follow = (name: string | RegExp) => tab.getByRole('link', { name, exact: true }).click()

  await signIn(tab, 'trainer@palvano.test')
  await tab.getByRole('heading', { name: /^Добр.*, Марина\.$/ }).waitFor()
  // Limits the search to this section, so that a link of the same name elsewhere can't make the
  // press ambiguous.
  const waiting = tab.getByRole('region', { name: /^Ждут проверки/ })
  await waiting.getByRole('link', { name: 'Сергей Мельников' }).click()
  await tab.getByLabel('Комментарий').fill('Минус полкило, а сила растёт.')
  await button('Отправить фидбек').click()
  await tab.getByText('Фидбек отправлен').waitFor()

  await follow('Клиенты')
  await tab.getByRole('searchbox').fill('Ковалёва')
  await tab.getByRole('link', { name: 'Анна Ковалёва' }).click()
  await tab.getByText('Динамика веса').waitFor()
  await follow('Программа')
  await tab.getByRole('heading', { name: BENCH }).waitFor()
})
