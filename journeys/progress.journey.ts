import { expect, test } from './support/journey'
import { signIn } from './support/signIn'

const CLIENT = 'client@palvano.test'

test('a client records a weight, also when the service stumbles', async ({ page, request }) => {
  await signIn(page, CLIENT)
  const fail = (method: string, path: string) =>
    request.post('/_control/faults', {
      data: { method, path: `/api/v1.0/my/${path}`, status: 500, times: 1 },
    })
  await fail('GET', 'body-weights')
  await page.getByRole('link', { name: 'Прогресс' }).click()
  const failure = page.getByRole('alert').filter({ hasText: 'Не удалось загрузить историю веса' })
  await expect(failure).toBeVisible()
  await expect(page.getByText('Нет данных о весе')).toBeHidden()
  await failure.getByRole('button', { name: 'Повторить' }).click()
  await expect(page.getByRole('img', { name: /^График веса/ })).toBeVisible()

  const weight = page.getByLabel('Записать вес, кг')
  const fault = page.getByText('Введите вес больше 0 и не больше 500 кг')
  await weight.fill('500,1')
  await expect(fault).toBeHidden()
  await weight.press('Enter')
  await expect(fault).toBeVisible()
  await weight.fill('61,7')
  await expect(fault).toBeHidden()

  await fail('POST', 'body-weights')
  await weight.press('Enter')
  await expect(page.getByText('Ошибка записи веса')).toBeVisible()
  await expect(weight).toHaveValue('61,7')
  await weight.press('Enter')
  await expect(page.getByText('Вес записан')).toBeVisible()
  await expect(weight).toHaveValue('')
  await expect(fault).toBeHidden()
  await expect(page.getByText(/^61\.7\s*кг$/)).toBeVisible()

  await page.getByRole('link', { name: 'Главная' }).click()
  await expect(page.getByText('61,7 кг')).toBeVisible()
})
