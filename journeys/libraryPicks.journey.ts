/*
 * In the browser, a trainer replaces an exercise with one from the library while recording a
 * client, then finds it among the substitutes offered for that exercise. The steps build on each
 * other, and the card is looked up by whichever exercise it currently shows.
 */
import { expect, test } from './support/journey'
import { signIn } from './support/signIn'
import { exercise, press, PRESS } from './support/workout'

const PLANK = 'Боковая планка'

test('what a trainer takes from the library is offered with the exercise from then on', async ({
  page,
}) => {
  await signIn(page, 'trainer@palvano.test')
  await page.getByRole('link', { name: 'Запись', exact: true }).click()
  const anna = page.getByRole('article').filter({ hasText: 'Анна Ковалёва' })
  await anna
    .getByRole('button', { name: /^Записать/ })
    .filter({ visible: true })
    .click()
  await press(page, PRESS, 'Альтернативы')
  await exercise(page, PRESS).getByRole('button', { name: 'Выбрать из библиотеки' }).click()
  await page.getByPlaceholder('Найти упражнение...').fill(PLANK)
  await page
    .getByRole('button', { name: new RegExp(`^${PLANK}`) })
    .first()
    .click()
  // From here the card bears the name of the substitute.
  await exercise(page, PLANK).getByLabel('Причина замены').fill('Болит плечо')
  // The replacement and its reason must survive a reload before anything was recorded.
  await page.reload()
  await press(page, PLANK, 'Выполнено')
  await press(page, PLANK, 'Изменить')
  await press(page, PLANK, 'Замена')
  await expect(
    exercise(page, PLANK).getByRole('button', { name: `${PLANK} Мобильность` }),
  ).toHaveAttribute('aria-pressed', 'true', { timeout: 20_000 }) // once the changed program was read
  await press(page, PLANK, 'Вернуть основное')
  // With the original restored, the card answers to its first name again.
  await press(page, PRESS, 'Сохранить')
  await expect(exercise(page, PRESS).getByRole('button', { name: 'Изменить' })).toBeVisible()
})
