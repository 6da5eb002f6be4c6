/*
 * Drives the dialog that adds a product to a meal: typed search, barcode entry, favourites and own
 * foods. Before each test a client signs in and opens it for the snack. `control` makes the
 * service slow or failing on chosen paths, which holds the states between a request and its answer
 * long enough to check them. `food` then looks for a product among the results, and `meal` for an
 * entry on the page behind.
 */
import type { Page } from '@playwright/test'

import { expect, test } from './support/journey'
import { signIn } from './support/signIn'

const SEARCH = '/api/v2.0/my/food/search'
const KNOWN_CODE = '2900000000018'
const UNKNOWN_CODE = '2900000099999'

/**
 * Exact, because names otherwise match as substrings: "Удалить" would also find the "Удалить
 * продукт" of a row.
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const finder = (page: Page) => page.getByRole('dialog', { name: 'Добавить продукт' })
const field = (page: Page) => page.getByRole('searchbox', { name: 'Название продукта' })
/**
 * `name` may be any part of a row's text, even a bare "×"; the first button found in the matching
 * rows is taken.
 */
const food = (page: Page, name: string) =>
  finder(page).getByRole('listitem').filter({ hasText: name }).getByRole('button').first()
const meal = (page: Page, name: string) =>
  page.locator('section').filter({ has: page.getByRole('heading', { name, exact: true }) })

const control = (page: Page, name: string, data: object) =>
  page.request.post(`/_control/${name}`, { data })

async function findByCode(page: Page, code: string): Promise<void> {
  await button(page, 'Сканировать штрих-код').click()
  await button(page, 'Ввести цифры вручную').click()
  await page.getByLabel('Штрих-код (8–14 цифр)').fill(code)
  await page.keyboard.press('Enter')
}

test.beforeEach(async ({ page }) => {
  await signIn(page, 'client@palvano.test')
  await page.goto('/c/nutrition')
  await button(page, 'Добавить в перекус').click()
})

test('who types faster than the service answers gets what they typed', async ({ page }) => {
  await control(page, 'faults', { path: SEARCH, delayMs: 1000 })
  // Key presses go to whatever has the focus, so typing has to wait for the field.
  await expect(field(page)).toBeFocused()
  await page.keyboard.type('миндаль')
  // With the search answering a second late, both presses come before the results. The app has to
  // act on them once the answer is in.
  await page.keyboard.press('Enter')
  await page.keyboard.press('Enter')
  const amount = page.getByLabel('Количество, г')
  await expect(amount).toBeFocused()
  await page.keyboard.type('42,5')
  await page.keyboard.press('Enter')
  const entry = meal(page, 'Перекус').getByRole('listitem').filter({ hasText: 'Миндаль' })
  await expect(entry).toContainText('42,5г')
  await expect(button(page, 'Добавить в перекус')).toBeFocused()
})

test('what was found for the last word never passes for an answer to the new one', async ({
  page,
  context,
}) => {
  await field(page).fill('молоко')
  await expect(food(page, 'Молоко 2,5 %')).toBeVisible()
  // Set after the milk is shown, so it hits the request for "кефир": a second of waiting, then a
  // failure. `times: 1` lets the retry through.
  await control(page, 'faults', { path: SEARCH, status: 500, delayMs: 1000, times: 1 })
  await field(page).fill('кефир')
  await expect(page.getByRole('status', { name: 'Ищем...' })).toBeAttached()
  await expect(finder(page)).toContainText('Не удалось найти продукты')
  await expect(food(page, 'Молоко 2,5 %')).toBeHidden()
  await button(page, 'Повторить').click()
  await expect(food(page, 'Кефир')).toBeVisible()

  await field(page).fill('ъъъ')
  await expect(finder(page)).toContainText('Ничего не найдено.')
  // "Nothing found" is on screen at this point, and a request that fails must replace it with an
  // error rather than leave it standing.
  await context.setOffline(true)
  await field(page).fill('сметана')
  await expect(finder(page)).toContainText('Не удалось найти продукты')
  await button(page, 'Часто ел').click()
  await expect(finder(page)).toContainText('Не удалось загрузить частые продукты')
  await context.setOffline(false)
  await button(page, 'Часто ел').click()
  await expect(food(page, '×')).toBeVisible()
})

test('a typed barcode leads to its product, or to one of the own that stands in its meal', async ({
  page,
}) => {
  // Fails one lookup, so the same code entered again gets through.
  await control(page, 'faults', { path: '/api/v1.0/my/food/barcode/*', status: 500, times: 1 })
  await findByCode(page, KNOWN_CODE)
  await expect(finder(page)).toContainText('Не удалось проверить штрих-код')
  await findByCode(page, KNOWN_CODE)
  const picker = page.getByRole('dialog', { name: 'Творог мягкий 5 %' })
  await expect(picker.getByLabel('Количество, г')).toHaveValue('180')
  await picker.getByRole('button', { name: 'Отмена' }).click()

  await button(page, 'Добавить в перекус').click()
  await findByCode(page, UNKNOWN_CODE)
  const form = page.getByRole('dialog', { name: 'Добавить по штрих-коду' })
  await form.getByLabel('Название *').fill('Сырники от соседки')
  await form.getByLabel('Калории *').fill('230')
  // The button below has the portion in its name, so 150 has to be filled in first.
  await form.getByLabel('Порция *').fill('150')
  await form.getByRole('button', { name: 'В перекус · 150 г' }).click()
  await expect(finder(page)).toBeHidden()
  await expect(meal(page, 'Перекус')).toContainText('Сырники от соседки')

  await button(page, 'Добавить в перекус').click()
  await findByCode(page, UNKNOWN_CODE)
  await expect(page.getByRole('dialog', { name: 'Сырники от соседки' })).toBeVisible()
})

test('a product that opens too late stays closed', async ({ page }) => {
  await control(page, 'faults', { path: '/api/v1.0/my/food/barcode/*', delayMs: 2000 })
  await findByCode(page, KNOWN_CODE)
  await expect(finder(page)).toContainText('Проверяем штрих-код...')
  await button(page, 'Закрыть поиск продуктов').click()
  // Registered before the dialog is reopened, and within the two seconds of delay, or the late
  // answer could slip by unnoticed.
  const answered = page.waitForResponse(/barcode/)
  await button(page, 'Добавить в перекус').click()
  await answered
  await field(page).fill('миндаль')
  await expect(food(page, 'Миндаль')).toBeVisible()
  // The one dialog is the finder. Searching for almonds first gives a late picker time to show up.
  await expect(page.getByRole('dialog')).toHaveCount(1)
})

test('favourites are marked at once, own foods removed on purpose', async ({ page }) => {
  await control(page, 'faults', { path: '*/favorite', delayMs: 2000 })
  await field(page).fill('миндаль')
  await button(page, 'Добавить Миндаль в избранное').click()
  // The button already offers removal while `aria-busy` says that the delayed request is still
  // running.
  await expect(button(page, 'Убрать Миндаль из избранного')).toHaveAttribute('aria-busy', 'true')
  await expect(page.getByText('Добавлено в избранное')).toBeVisible()
  await button(page, 'Избранное').click()
  await expect(food(page, 'Миндаль')).toBeVisible()

  await button(page, 'Мои').click()
  const own = finder(page).getByRole('listitem')
  // The name is read from the page, so the test needs some own food but no particular one. `own`
  // is looked up anew at each use and means whatever list is showing.
  const name = await own.first().locator('.font-semibold').first().innerText()
  await field(page).fill(name)
  await expect(food(page, name)).toBeVisible()
  await field(page).fill('')
  await expect(finder(page)).toContainText(`Найдено раньше: ${name}`)
  await button(page, 'Мои').click()
  const remove = own.first().getByRole('button', { name: 'Удалить продукт' })
  await expect(remove).toBeVisible()
  // `count()` doesn't wait, so the list has to be showing before it is called.
  const before = await own.count()
  await remove.click()
  await button(page, 'Отмена').click()
  await expect(own).toHaveCount(before)
  await remove.click()
  await button(page, 'Удалить').click()
  await expect(own).toHaveCount(before - 1)
  await button(page, 'Все').click()
  await expect(finder(page)).toContainText('Введите хотя бы две буквы')
  // A deleted food has to leave the earlier finds too, where it was listed before.
  await expect(food(page, name)).toHaveCount(0)
})
