/*
 * Follows a client through the progress page in a browser: recording weight, adding and deleting
 * measurements, and seeing what was recorded elsewhere in the app. Chosen requests are made to
 * fail or lose their answer through the fault endpoint, to check what the page says and what input
 * it keeps. After signing in, the tests move by links, sections and the back button instead of
 * loading addresses, so data that the app holds must be refreshed by the app itself.
 */
import { expect, test } from './support/journey'
import { openSection } from './support/progressSection'
import { signIn } from './support/signIn'
import { press, startWorkout, STRETCH } from './support/workout'

const CLIENT = 'client@palvano.test'

test('a client records a weight, also when the service stumbles', async ({ page, request }) => {
  await signIn(page, CLIENT)
  // Each fault is used up by one request, so the retry that follows succeeds without any clean-up.
  const fail = (method: string, path: string) =>
    request.post('/_control/faults', {
      data: { method, path: `/api/v1.0/my/${path}`, status: 500, times: 1 },
    })
  await fail('GET', 'body-weights')
  await page.getByRole('link', { name: 'Прогресс', exact: true }).click()
  const failure = page.getByRole('alert').filter({ hasText: 'Не удалось загрузить историю веса' })
  await expect(failure).toBeVisible()
  // A failed load must not be shown as an empty history.
  await expect(page.getByText('Нет данных о весе')).toBeHidden()
  await failure.getByRole('button', { name: 'Повторить' }).click()
  await expect(page.getByRole('img', { name: /^График веса/ })).toBeVisible()

  const weight = page.getByLabel('Записать вес, кг')
  const fault = page.getByText('Введите вес больше 0 и не больше 500 кг')
  // Just above the limit of 500. The message waits for Enter and does not interrupt typing, then
  // goes as soon as the value is valid.
  await weight.fill('500,1')
  await expect(fault).toBeHidden()
  await weight.press('Enter')
  await expect(fault).toBeVisible()
  await weight.fill('61,7')
  await expect(fault).toBeHidden()

  await fail('POST', 'body-weights')
  await weight.press('Enter')
  await expect(page.getByText('Ошибка записи веса')).toBeVisible()
  // After a failed save the typed value stays, so a second Enter sends it again. The field is
  // emptied only once the weight is recorded.
  await expect(weight).toHaveValue('61,7')
  await weight.press('Enter')
  await expect(page.getByText('Вес записан')).toBeVisible()
  await expect(weight).toHaveValue('')
  await expect(fault).toBeHidden()
  // The history writes the number with a point, whereas the home page below writes the same weight
  // with a comma.
  await expect(page.getByText(/^61\.7\s*кг$/)).toBeVisible()

  await page.getByRole('link', { name: 'Главная' }).click()
  await expect(page.getByText('61,7 кг')).toBeVisible()
})

test('a client records measurements and deletes the latest, whose answer is lost', async ({
  page,
  request,
}) => {
  await signIn(page, CLIENT)
  await page.getByRole('link', { name: 'Прогресс', exact: true }).click()
  const weight = page.getByLabel('Записать вес, кг')
  // Left unsaved on purpose: the end of the test checks that it outlasts the switch between
  // sections.
  await weight.fill('61,7')
  await openSection(page, 'Замеры')
  const deletion = page.getByRole('button', { name: /^Удалить последний замер/ })
  // Kept to recognise the entry that was latest at first. The text must change when a new one is
  // added and return when that one is deleted.
  const former = await deletion.innerText()

  await page.getByRole('button', { name: 'Добавить замеры' }).click()
  const dialog = page.getByRole('dialog', { name: 'Записать замеры' })
  await expect(dialog.getByLabel('Грудь')).toBeFocused()
  // Nothing is filled in, so this is refused, and the dialog stays open for the value entered
  // next.
  await dialog.getByRole('button', { name: 'Записать' }).click()
  await expect(page.getByText('Заполните хотя бы одно значение')).toBeVisible()
  await dialog.getByLabel('Талия').fill('70,4')
  await dialog.getByRole('button', { name: 'Записать' }).click()
  await expect(page.getByText('Замеры записаны')).toBeVisible()
  await expect(page.getByText('70.4')).toBeVisible()
  await expect(deletion).not.toHaveText(former)

  // The answer to the first delete is dropped. The page must still report the entry as deleted,
  // and not as a failure.
  await request.post('/_control/faults', {
    data: { method: 'DELETE', path: '/api/v1.0/my/measurements/*', drop: 'after', times: 1 },
  })
  await deletion.click()
  await page.getByRole('alertdialog').getByRole('button', { name: 'Удалить' }).click()
  await expect(page.getByText('Замер удалён')).toBeVisible()
  await expect(deletion).toHaveText(former)
  await expect(page.getByText('Не удалось удалить замер')).toBeHidden()

  await openSection(page, 'Вес')
  await expect(weight).toHaveValue('61,7')
})

test('what home and a workout recorded is there without a reload', async ({ page }) => {
  await startWorkout(page)
  await page.goBack()
  const openStretch = async () => {
    await page.getByRole('link', { name: 'Прогресс', exact: true }).click()
    await openSection(page, 'Мобильность')
    return page.getByRole('main').getByRole('listitem').filter({ hasText: STRETCH })
  }
  // Loads the section before anything is recorded. Without this visit, the later count could come
  // from a first load and would not show that old data was refreshed.
  await expect(await openStretch()).toContainText('4 сессии')

  await page.getByRole('link', { name: 'Главная' }).click()
  await page.getByRole('button', { name: 'Записать вес' }).click()
  await page.getByLabel('Вес, кг').fill('61,9')
  await page.keyboard.press('Enter')
  await expect(page.getByText('Вес записан')).toBeVisible()
  // The workout was already started above, so the button may offer either to begin or to continue.
  await page.getByRole('button', { name: /^(Начать|Продолжить) тренировку$/ }).click()
  await press(page, STRETCH, 'Выполнено')
  // Waits until the exercise is counted as done before leaving the workout.
  await expect(page.getByText('1/6')).toBeVisible()
  await page.goBack()

  await page.getByRole('link', { name: 'Прогресс', exact: true }).click()
  await expect(page.getByText(/^61\.9\s*кг$/)).toBeVisible()
  await expect(await openStretch()).toContainText('5 сессий')
})
