/*
 * Plays the food label scanner in a browser, from its open dialog to the food picker or a form to
 * fill in. `shoot` hands a photo to one of the scanner's rows, and `submit` has the label checked
 * once enough was read. What the app really sent is taken from the service's request log by
 * `listRequests`, since the screen alone can't prove that a photo stayed on the device.
 */
import { fileURLToPath } from 'node:url'

import type { Page } from '@playwright/test'

import { expect, test } from './support/journey'
import { barcodePhoto, qrPhoto, tablePhoto, type Photo } from './support/labelPhotos'
import { signIn } from './support/signIn'

/**
 * Must have no food when a test starts: once it has one, a photo of the code alone opens the
 * picker, as the end of the first test shows.
 */
const CODE = '2900000099999'
const PAYMENT = '00020101021129370016A000000677010111011300668123456785802TH53037646304ABCD'
const API = '/api/v2.0/food-scanner'

/** A photo without a code. */
const FRONT = fileURLToPath(new URL('../service/files/labels/front.png', import.meta.url))

const label = {
  name: 'Сырок глазированный «Пенка»',
  macrosPer100: { calories: 407, protein: 8.5, fat: 27.8, carbs: 32, fiber: null },
  quantityUnit: 'g',
  servingAmount: 40,
} as const

const scanner = (page: Page) => page.getByRole('dialog', { name: 'Сканер КБЖУ' })
const row = (page: Page, name: string) => scanner(page).getByRole('button', { name })
const submit = (page: Page) => scanner(page).getByRole('button', { name: 'Проверить КБЖУ' })

async function shoot(page: Page, name: string, photo: Photo | string): Promise<void> {
  // Listening starts before the click, as the file chooser may open during it and the event would
  // be missed. The promise is awaited only after the click that causes it.
  const asked = page.waitForEvent('filechooser')
  await row(page, name).click()
  await (await asked).setFiles(photo)
}

const isDone = (page: Page, name: string) => expect(row(page, name)).toContainText('Готово')

/** The requests to the service's food label scanner, such as "POST evidence/grant barcode". */
async function listRequests(page: Page): Promise<string[]> {
  const answer = await page.request.get(`/_control/requests?path=${API}/*`)
  const requests: { method: string; path: string; body: { slot?: string } | null }[] =
    await answer.json()
  // Cuts the path up to and including the session id, then joins the parts that aren't empty.
  // Opening a session has a path that ends in "sessions" and no slot, so it becomes a bare "POST".
  return requests.map(({ method, path, body }) =>
    [method, path.replace(/.*sessions(\/[^/]+\/)?/, ''), body?.slot].filter(Boolean).join(' '),
  )
}

test.beforeEach(async ({ page }) => {
  await signIn(page, 'client@palvano.test')
  await page.goto('/c/nutrition')
  await page.getByRole('button', { name: 'Добавить в перекус' }).click()
  await page.getByRole('button', { name: 'Сканер КБЖУ' }).click()
  await expect(scanner(page)).toContainText('Сессия защищена')
})

test('a label that is read in full leads to its food', async ({ page }) => {
  await shoot(page, 'Лицевая сторона', FRONT)
  await shoot(page, 'Штрих-код', await barcodePhoto(CODE))
  await shoot(page, 'Таблица КБЖУ', await tablePhoto(label))
  await expect(submit(page)).toBeEnabled()
  await submit(page).click()
  const picker = page.getByRole('dialog', { name: label.name })
  // Prefilled from the label's `servingAmount`.
  await expect(picker.getByLabel('Количество, г')).toHaveValue('40')

  await picker.getByRole('button', { name: 'Добавить' }).click()
  await page.getByRole('button', { name: 'Добавить в перекус' }).click()
  await page.getByRole('button', { name: 'Сканер КБЖУ' }).click()
  // Neither the other photos nor the submit button are needed now, since the code leads to the
  // food added above.
  await shoot(page, 'Штрих-код', await barcodePhoto(CODE))
  await expect(picker).toBeVisible()
})

test('a payment stays on the device; a label read in part is completed by hand', async ({
  page,
}) => {
  await shoot(page, 'Штрих-код', await qrPhoto(PAYMENT))
  await expect(scanner(page).getByRole('alert')).toHaveText(
    'Это платёжный PromptPay QR. Снимок остался на устройстве и не был отправлен.',
  )
  // The lone "POST" is the opening of the session; a photo on its way out would have added a
  // request with its slot.
  expect(await listRequests(page)).toEqual(['POST'])

  await shoot(page, 'Лицевая сторона', FRONT)
  await shoot(page, 'Штрих-код', await barcodePhoto(CODE))
  await shoot(page, 'Таблица КБЖУ', await tablePhoto({ name: label.name }))
  await submit(page).click()
  const form = page.getByRole('dialog', { name: 'Добавить по штрих-коду' })
  await expect(form).toContainText('КБЖУ с фото прочитать не удалось')
  await expect(form.getByLabel('Название *')).toHaveValue(label.name)
  // Polled, because the form can be on screen before the cancel request is in the log.
  await expect.poll(async () => (await listRequests(page)).at(-1)).toBe('POST cancel')
})

test('another photo of the code forgets the one before, and a typed code what the label said', async ({
  page,
}) => {
  await shoot(page, 'Лицевая сторона', FRONT)
  await shoot(page, 'Штрих-код', await barcodePhoto(CODE))
  // The first code has to be taken in before its photo is replaced, or there would be nothing to
  // forget.
  await isDone(page, 'Штрих-код')
  await shoot(page, 'Штрих-код', FRONT)
  await shoot(page, 'Таблица КБЖУ', await tablePhoto(label))
  await submit(page).click()
  // Without a code the form for an own food opens, not the one for a barcode. The 407 kcal from
  // the table are kept, even after a cancel.
  const ownFood = page.getByRole('dialog', { name: 'Свой продукт' })
  await expect(ownFood.getByLabel('Калории *')).toHaveValue('407')
  await ownFood.getByRole('button', { name: 'Отмена' }).click()
  await page.getByRole('button', { name: 'Добавить вручную' }).click()
  await expect(ownFood.getByLabel('Калории *')).toHaveValue('407')
  await ownFood.getByRole('button', { name: 'Отмена' }).click()

  await page.getByRole('button', { name: 'Сканировать штрих-код' }).click()
  await page.getByRole('button', { name: 'Ввести цифры вручную' }).click()
  await page.keyboard.type(CODE)
  await page.keyboard.press('Enter')
  const scanned = page.getByRole('dialog', { name: 'Добавить по штрих-коду' })
  await expect(scanned.getByLabel(/^Калории/)).toHaveValue('')
})

test('rights withdrawn halfway: what was not sent yet stays here', async ({ page, request }) => {
  await shoot(page, 'Лицевая сторона', FRONT)
  await isDone(page, 'Лицевая сторона')
  // Set only after the front photo is done, so the refusal hits a session already in use.
  await request.post('/_control/faults', { data: { path: `${API}/*`, status: 403 } })
  await shoot(page, 'Таблица КБЖУ', await tablePhoto(label))
  await expect(scanner(page).getByRole('alert')).toHaveText(
    'Доступ к публикации через сканер отозван. Новые снимки не отправлены.',
  )
  await expect(submit(page)).toBeDisabled()
})
