/*
 * Checks a client's food diary in the browser while answers get lost or the service fails: a
 * repeated try must not add a food or a portion twice, yet a portion added on purpose must count.
 * The tests work on yesterday's diary, and setFault arms a failure shortly before the click that
 * runs into it. The entries shown on the page are then compared by number and text. The last test
 * covers a day entered as a single total, with its upper limit and a lost connection.
 */
import type { APIRequestContext, Locator, Page } from '@playwright/test'

import { readBody } from './support/answers'
import { expect, test } from './support/journey'
import { Session } from './support/session'
import { signIn } from './support/signIn'

/**
 * Playwright ignores `exact` for a regular expression, so patterns need their own anchors.
 */
const button = (place: Page | Locator, name: string | RegExp) =>
  place.getByRole('button', { name, exact: true })

const setFault = (request: APIRequestContext, method: string, path: string, fault: object) =>
  request.post('/_control/faults', { data: { method, path: `*/${path}`, ...fault } })

/** Yesterday, since today's diary may be empty early in the morning. */
const yesterday = new Date(Date.now() - 86_400_000).toLocaleDateString('sv-SE')

test('a recipe is made once and eaten once, though every answer gets lost', async ({
  page,
  request,
}) => {
  await signIn(page, 'client@palvano.test')
  await page.goto(`/c/nutrition?date=${yesterday}`)
  await button(page, 'Добавить в перекус').click()
  await button(page, 'Свой продукт').click()
  await button(page, 'На порцию').click()
  // The values are for one portion of 180 g, as chosen just before, and '28,5' has a decimal
  // comma.
  const values = {
    'Название *': 'Сырники мамины',
    'Калории в порции *': '420',
    'Порция *': '180',
    'Белки, г': '28,5',
    'Жиры, г': '16',
    'Угл., г': '41',
  }
  for (const [label, value] of Object.entries(values)) await page.getByLabel(label).fill(value)
  // One click creates the food and then the entry, and both answers are lost after the service has
  // done the work. The app has to repeat each request without a second food or entry appearing.
  await setFault(request, 'POST', 'my/food/custom', { drop: 'after', times: 1 })
  await setFault(request, 'POST', 'my/food-diary/entries', { drop: 'after', times: 1 })
  await button(page, 'В перекус · 180 г').click()
  await expect(page.getByText('Добавлено: Сырники мамины · +420 ккал')).toBeVisible()
  await expect(page.getByRole('dialog')).toHaveCount(0)

  // Locators are looked up anew at each use, so this one also serves after the correction.
  const amount = button(page, 'Изменить количество: Сырники мамины')
  await expect(amount).toHaveCount(1)
  await amount.click()
  await button(page, 'Исправить КБЖУ продукта').click()
  // This value is for 100 g, unlike those above: 250 × 1.8 gives the 450 kcal expected for 180 g.
  await page.getByLabel('Калории *').fill('250')
  // Fails only the step that gives the entry its corrected food. The button for repeating then has
  // just this step left to do.
  await setFault(request, 'PATCH', 'my/food-diary/entries/*/food', { status: 500, times: 1 })
  await button(page, 'Сохранить исправление').click()
  await button(page, 'Повторить обновление записи').click()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await expect(page.locator('[data-entry-id]', { has: amount })).toContainText('450 ккал')
})

test('a corrected card takes the place of the wrong one', async ({ page, request }) => {
  const client = await Session.start(request, 'client@palvano.test')
  // The values are for 100 g, and each entry below is 100 g, so the diary shows the same 330 kcal.
  const card = {
    name: 'Сырники мамины',
    brand: null,
    fiber: null,
    calories: 330,
    protein: 15,
    fat: 9,
    carbs: 22,
    servingGrams: 180,
    quantityUnit: 'g',
  }
  const catalogItemId = await readBody<string>(client.post('my/food/custom', card))
  // Two times of day give the entries a known order: first() is the morning one and last() the
  // evening one.
  for (const time of ['09:00', '19:00']) {
    const consumedAt = `${yesterday}T${time}:00+03:00`
    const eaten = { catalogItemId, amount: 100, amountUnit: 'g', mealTypeId: 4, consumedAt }
    await readBody(client.secondVersion.post('my/food-diary/entries', eaten))
  }
  // Without this the card couldn't turn up under 'Избранное' in the search at the end.
  await client.secondVersion.post(`my/food/${catalogItemId}/favorite`)

  await signIn(page, 'client@palvano.test')
  await page.goto(`/c/nutrition?date=${yesterday}`)
  const eaten = page.locator('[data-entry-id]', { hasText: 'Сырники мамины' })
  const correct = async (entry: Locator, calories: string): Promise<void> => {
    await button(entry, /^Изменить количество/).click()
    await button(page, 'Исправить КБЖУ продукта').click()
    await page.getByLabel('Калории *').fill(calories)
    await button(page, 'Сохранить исправление').click()
  }
  await expect(eaten).toHaveCount(2)
  // The wrong card stays until the entry has the new one.
  await setFault(request, 'PATCH', 'my/food-diary/entries/*/food', { status: 500, times: 1 })
  await correct(eaten.last(), '230')
  await button(page, 'Повторить обновление записи').click()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  // Correcting one entry leaves the other with its old card, although both came from the same
  // food.
  await expect(eaten).toHaveText([/330 ккал/, /230 ккал/])
  await correct(eaten.first(), '230')
  await expect(eaten).toHaveText([/230 ккал/, /230 ккал/])

  await button(page, 'Добавить в перекус').click()
  const found = page.getByRole('dialog').locator('[data-food]', { hasText: 'Сырники мамины' })
  await page.getByRole('searchbox').fill('Сырники мамины')
  // An array of one pattern demands exactly one match, so no tab may list the old card or a second
  // corrected one. `\s` also accepts a non-breaking space.
  for (const tab of ['Все', 'Избранное', 'Мои']) {
    await button(page, tab).click()
    await expect(found).toHaveText([/230\sккал/])
  }
})

test('food that may have been added is eaten once, and more of it later is more', async ({
  page,
  request,
}) => {
  // The entry is stored but its answer is lost, and reading the day fails as well, so the app
  // can't look up whether the entry arrived. The second fault has no count and lasts until the
  // test deletes it.
  const loseAnswers = async (): Promise<void> => {
    await setFault(request, 'POST', 'my/food-diary/entries', { drop: 'after', times: 1 })
    await setFault(request, 'GET', 'my/food-diary/day/*', { drop: 'before' })
  }
  const picker = page.getByRole('dialog', { name: 'Сырники мамины' })
  const add = async (amount: string): Promise<void> => {
    await picker.getByLabel('Количество, г').fill(amount)
    await button(picker, 'Добавить').click()
  }
  await signIn(page, 'client@palvano.test')
  await page.goto(`/c/nutrition?date=${yesterday}`)
  await button(page, 'Добавить в перекус').click()
  await button(page, 'Свой продукт').click()
  await page.getByLabel('Название *').fill('Сырники мамины')
  await page.getByLabel('Порция *').fill('180')
  await loseAnswers()
  await button(page, 'В перекус · 180 г').click()
  // The picker comes back with the amount already entered, as it is unknown whether the first try
  // arrived.
  await expect(picker.getByLabel('Количество, г')).toHaveValue('180')
  await request.delete('/_control/faults')
  await add('200')
  const eaten = page.locator('[data-entry-id]', { hasText: 'Сырники мамины' })
  // Just one entry of 200 g: the second try replaced the 180 g that may have been stored, instead
  // of adding to them.
  await expect(eaten).toHaveText([/200г/])

  const addMore = async (amount: string): Promise<void> => {
    await button(page, 'Добавить в перекус').click()
    await page.getByRole('searchbox').fill('Сырники мамины')
    await button(page, /^Сырники мамины/).click()
    await add(amount)
  }
  await loseAnswers()
  await addMore('120')
  await expect(page.getByText('Ответ сервера потерялся')).toBeVisible()
  await button(picker, 'Отмена').click()
  await request.delete('/_control/faults')
  await addMore('50')
  // The 120 g were stored although their answer was lost and the picker was cancelled. The 50 g
  // added afterwards are a new portion and must not overwrite them.
  await expect(eaten).toHaveText([/200г/, /120г/, /50г/])
})

test('a day as one total', async ({ page, context }) => {
  await signIn(page, 'sergey@palvano.test')
  await page.goto(`/c/nutrition?date=${yesterday}`)
  const total = page.getByRole('region', { name: 'Итог за день' })
  // Accepts both names, so the test works whether or not the day already has a total.
  await button(total, /^(Внести|Изменить)$/).click()
  const save = button(page, 'Сохранить')
  await page.getByLabel('Калории, ккал').fill('12500')
  await expect(page.getByText('Не больше 10000 ккал')).toBeVisible()
  await expect(save).toBeDisabled()
  await page.getByLabel('Калории, ккал').fill('1650')
  await context.setOffline(true)
  await save.click()
  await expect(page.getByText('Не удалось подключиться к серверу.')).toBeVisible()
  await context.setOffline(false)
  // The amount isn't typed again, so the form must have kept 1650 after the failed try.
  await save.click()
  await expect(total).toContainText('1 650 ккал')
  await button(total, 'Удалить итог за день').click()
  await expect(total).toContainText('Ещё не внесён')
})
