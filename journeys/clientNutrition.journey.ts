/*
 * Drives the nutrition tab that a trainer sees for a client: daily targets, food recorded on the
 * client's behalf, totals for a day, advice, and recovery from failed requests. Most tests start
 * with openTab and then use pickFood, eaten and today for the steps that recur. setFault delays a
 * request, fails it, or loses its answer after the work is done; its path pattern decides which
 * request is hit. Where the page alone is not enough, a test prepares data through the API session
 * or signs in the client in a second browser context.
 */
import type { APIRequestContext, Locator, Page } from '@playwright/test'

import { addDaysToDate } from '@/core/dates'

import { findClient, readBody, statusOf } from './support/answers'
import { expect, test } from './support/journey'
import { barcodePhoto } from './support/labelPhotos'
import { Session } from './support/session'
import { signIn } from './support/signIn'

const TRAINER = 'trainer@palvano.test'
/** The barcode of a food in the catalogue. */
const CODE = '2900000000018'

/**
 * A string must match the whole name; for a RegExp, exact has no effect and the pattern decides.
 */
const button = (place: Page | Locator, name: string | RegExp) =>
  place.getByRole('button', { name, exact: true })

const setFault = (request: APIRequestContext, fault: object) =>
  request.post('/_control/faults', { data: fault })

/**
 * The API session and the page sign in separately with the same account. Callers use the returned
 * session to write data past the page, and the id to build addresses and fault patterns.
 */
async function openTab(page: Page, request: APIRequestContext, searchTerm: string) {
  const trainer = await Session.start(request, TRAINER)
  const clientId = await findClient(trainer, { searchTerm })
  await signIn(page, TRAINER)
  await page.goto(`/clients/${clientId}/nutrition`)
  return { trainer, clientId }
}

/**
 * Types without locating a field, so the dialog must put focus into its search by itself. The
 * pattern is tied to the start because more text may follow the food's name. The name enters it
 * unescaped and must not contain characters with a meaning in regular expressions.
 */
async function pickFood(page: Page, name: string): Promise<void> {
  await button(page, 'Добавить за клиента').click()
  await page.keyboard.type(name)
  await button(page, new RegExp(`^${name}`)).click()
}

/**
 * Recognises an entry by the button that changes its amount. Several entries of one food all
 * match, so callers count them or take the first.
 */
const eaten = (page: Page, name: string) =>
  page.getByRole('listitem').filter({ has: button(page, `${name}: изменить количество`) })

/**
 * Leaving out the first letter matches the word with a capital or a small one, and $ requires it
 * at the end of the heading.
 */
const today = (page: Page) =>
  page.locator('[data-slot=card]', { has: page.getByRole('heading', { name: /егодня$/ }) })

test('from no plan to targets of their own on training days, which the client sees', async ({
  page,
  request,
  browser,
  baseURL,
}) => {
  const { clientId } = await openTab(page, request, 'Васильева')
  await button(page, 'Создать план питания').click()
  await page.getByLabel('Калории (ккал)').fill('2000')
  // Left empty to provoke the message. The 150 is then typed without choosing a field, so the form
  // must have moved focus to this one; it is found here again when the targets are edited.
  await page.getByLabel('Белки (г)').fill('')
  await button(page, 'Создать').click()
  await expect(page.getByText('Введите число')).toBeVisible()
  await page.keyboard.type('150')
  await page.getByLabel('Углеводы (г)').fill('200')
  // The plan is created but its answer is lost, and the page must still arrive at the new targets.
  await setFault(request, { method: 'POST', path: '*/nutrition-plans', drop: 'after', times: 1 })
  await button(page, 'Создать').click()
  const targets = page.getByRole('region', { name: 'Назначенные цели КБЖУ' })
  await expect(targets).toContainText('Каждый день')

  await button(page, 'Изменить КБЖУ').click()
  const save = button(page, 'Сохранить')
  await page.getByRole('switch', { name: 'Разные КБЖУ' }).click()
  const trainingCalories = page.getByLabel('Калории (ккал)').last()
  // This number blocks saving. Turning the separate targets off must lift the block, since the
  // number then no longer applies.
  await trainingCalories.fill('900')
  await expect(save).toBeDisabled()
  await page.getByRole('switch', { name: 'Разные КБЖУ' }).click()
  await expect(save).toBeEnabled()
  await page.getByRole('switch', { name: 'Разные КБЖУ' }).click()
  // Fills the training day from the rest day: 2000 kcal × 1.15 = 2300, and 150 g of protein × 1.15
  // = 172.5, shown as 172,5 г. The rest day itself keeps its 150.
  await button(page, 'Из дня отдыха +15%').click()
  await expect(trainingCalories).toHaveValue('2300')
  await expect(page.getByLabel('Белки (г)').first()).toHaveValue('150')
  await save.click()
  await expect(targets).toContainText(/День отдыха.*2\s000 ккал.*Тренировочный день.*172,5 г/)

  // Chosen by hand so that the expected 2 300 does not depend on what kind of day today would
  // otherwise be.
  await button(today(page), 'Тренировка').click()
  await expect(today(page)).toContainText('выбрано вручную')
  await expect(today(page)).toContainText('0 из 2 300 ккал')
  await button(page, 'История целей КБЖУ').click()
  await expect(page.getByText('в тренировочные дни 2300 ккал')).toBeVisible()

  // A separate context has its own cookies and storage, so the client can be signed in while the
  // trainer stays signed in on the first page. It gets the baseURL for the relative addresses used
  // in it.
  const context = await browser.newContext({ baseURL })
  const client = await context.newPage()
  await signIn(client, 'elena@palvano.test')
  await client.goto('/c/nutrition')
  await expect(client.getByText('Цель 2 300 ккал')).toBeVisible()
  await context.close()

  await button(today(page), 'Определять автоматически').click()
  await expect(today(page)).not.toContainText('вручную')
  await button(page, 'Изменить КБЖУ').click()
  await button(page, 'Как это работает').click()
  await button(page, 'Больше не показывать').click()
  await page.getByRole('switch', { name: 'Разные КБЖУ' }).click()
  await save.click()
  await expect(targets).toContainText('Каждый день')
  // Loads the page anew to show that the explanation stays dismissed.
  await page.goto(`/clients/${clientId}/nutrition`)
  await button(page, 'Изменить КБЖУ').click()
  // Waits for the form first, because a count of 0 would also hold before it has opened.
  await expect(save).toBeVisible()
  await expect(button(page, 'Как это работает')).toHaveCount(0)
})

test.describe('with a trainer on the other side of the world', () => {
  // The zones lie 21 hours apart, UTC−11 here and UTC+10 for the client, so their dates differ
  // most of the time: at 15:00 UTC it is 04:00 here and already 01:00 of the next day there.
  test.use({ timezoneId: 'Pacific/Pago_Pago' })

  test('a client in Vladivostok has their own day and clock', async ({ page, request }) => {
    // The Swedish locale puts the date first, as year-month-day, followed by the time. With a T in
    // between, this has the form of a date and time field, and such strings can be compared as
    // text because they sort by time.
    const readClock = () =>
      new Date().toLocaleString('sv-SE', { timeZone: 'Asia/Vladivostok' }).replace(' ', 'T')
    const trainer = await Session.start(request, TRAINER)
    const clientId = await findClient(trainer, { searchTerm: 'Владимир' })
    const plan = { clientId, calories: 2000, protein: 120, fat: 70, carbs: 220 }
    expect(await statusOf(trainer.post('nutrition-plans', plan))).toBe(201)
    // The client's time zone, which determines the date, is known only after all other answers.
    await setFault(request, { method: 'GET', path: `*/clients/${clientId}`, delayMs: 1500 })
    await signIn(page, TRAINER)
    await page.goto(`/clients/${clientId}/nutrition`)

    await pickFood(page, 'Банан')
    const time = page.getByLabel('Время')
    const date = readClock().slice(0, 10)
    // The clock reading includes seconds. Within the same minute, 09:30:12 still sorts after
    // 09:30, so a field without seconds passes.
    expect(readClock() >= (await time.inputValue())).toBe(true)
    expect((await time.inputValue()).slice(0, 10)).toBe(date)
    await time.fill('')
    await button(page, 'Записать').click()
    await expect(page.getByText('Укажите дату и время')).toBeVisible()
    // Must come back as 23:30 in the list, without being shifted into the zone of the browser.
    await time.fill(`${date}T23:30`)
    await page.getByLabel('Граммы').fill('120')
    // The entry is stored although its answer is lost. The count of 1 below shows that this does
    // not leave a second banana.
    await setFault(request, { method: 'POST', path: '*/entries', drop: 'after', times: 1 })
    await button(page, 'Записать').click()
    await expect(page.getByText('Запись добавлена для Владимир Пак')).toBeVisible()
    const banana = eaten(page, 'Банан')
    await expect(banana).toContainText(/23:30.*тренер.*120 г/)
    await expect(banana).toHaveCount(1)

    await pickFood(page, 'Яблоко')
    // A new entry starts from the clock again, not from the time typed last. The same is checked
    // for the date below, after an entry for the day before.
    await expect(time).not.toHaveValue(`${date}T23:30`)
    const dayBefore = addDaysToDate(date, -1)
    await time.fill(`${dayBefore}T19:30`)
    await button(page, 'Записать').click()
    const day = new Date(dayBefore).toLocaleDateString('ru', { day: 'numeric', month: 'long' })
    // When an entry belongs to another day than today, the message must name that day.
    await expect(page.getByText(/^Запись добавлена для Владимир Пак\s· /)).toContainText(day)
    await pickFood(page, 'Яблоко')
    await expect(time).toHaveValue(new RegExp(`^${date}`))
    // Reads back which days the page asked for. The last 10 characters of such a path are the
    // date, and the set must hold the client's date alone: a request sent with the trainer's date,
    // before the time zone was known, would add a second one.
    const asked = await readBody<{ path: string }[]>(
      request.get('/_control/requests?path=*/food-diary/clients/*/day/*'),
    )
    expect(new Set(asked.map(({ path }) => path.slice(-10)))).toEqual(new Set([date]))
  })
})

test('a card is corrected for everybody, and what was eaten stays as it was', async ({
  page,
  request,
}) => {
  await openTab(page, request, 'Соколова')
  // Records the same food twice, before and after its card is corrected, to have one entry with
  // the old figures and one with the new.
  for (const isCorrected of [false, true]) {
    await pickFood(page, 'Хумус классический')
    if (isCorrected) {
      await button(page, 'Исправить КБЖУ').click()
      await page.getByLabel('Калории *').fill('300')
      await button(page, 'Сохранить исправление').click()
      await expect(page.getByText('Карточка исправлена')).toBeVisible()
    }
    await button(page, 'Записать').click()
    // The dialog must be gone before the next round opens it again.
    await expect(page.getByRole('dialog')).toHaveCount(0)
  }
  const entries = eaten(page, 'Хумус классический')
  await expect(entries).toHaveText([/236 ккал/, /300 ккал/])
  // Changes the older entry to 200 g. 236 kcal become 472, exactly twice as much, so it still
  // counts with the figures from before the correction, and the 300 of the newer one stays.
  await button(page, 'Хумус классический: изменить количество').first().click()
  await page.getByLabel('Количество, г').fill('200')
  await button(page, 'Сохранить').click()
  await expect(entries).toHaveText([/472 ккал/, /300 ккал/])
})

test('food by its label, for a client', async ({ page, request }) => {
  const { trainer } = await openTab(page, request, 'Соколова')
  const ownCard = {
    name: 'Мой творог',
    brand: null,
    calories: 100,
    protein: 18,
    fat: 2,
    carbs: 3,
    fiber: null,
    servingGrams: null,
    quantityUnit: 'g',
  }
  // Stores the trainer's own card under the barcode of a catalogue food, so the scan below meets a
  // code that has both.
  await readBody(trainer.post(`my/food/barcode/${CODE}/community`, ownCard))
  await button(page, 'Добавить за клиента').click()
  await button(page, 'Сканер КБЖУ').click()
  const scanner = page.getByRole('dialog', { name: 'Сканер КБЖУ' })
  await expect(scanner).toContainText('Сессия защищена')
  // The wait for the file chooser begins before the click that opens it; the photo is handed over
  // once it is there.
  const asked = page.waitForEvent('filechooser')
  await scanner.getByRole('button', { name: 'Штрих-код' }).click()
  await (await asked).setFiles(await barcodePhoto(CODE))
  await expect(page.getByLabel('Граммы')).toBeVisible()
  await button(page, 'Записать').click()
  await expect(page.getByText('Запись добавлена для Юлия Соколова')).toBeVisible()
})

test('one number a day, and back: nothing is lost', async ({ page, request }) => {
  await openTab(page, request, 'Соколова')
  await pickFood(page, 'Банан')
  await button(page, 'Записать').click()
  const banana = eaten(page, 'Банан')
  // count() does not wait, so this line makes sure that the list is shown. The number is read and
  // not assumed, because the client may already have entries of this food.
  await expect(banana.first()).toBeVisible()
  const before = await banana.count()

  await button(page, 'Дневник: по продуктам').click()
  await page.getByRole('radio', { name: 'Общий калораж' }).check()
  await button(page, 'Сохранить').click()
  await button(today(page), 'Внести').click()
  await page.getByLabel('Калории, ккал').fill('1700')
  // Fails the first saving. The total is not typed again before the second press, so the form must
  // have kept it.
  await setFault(request, { method: 'PUT', path: '*/total', status: 500, times: 1 })
  await button(page, 'Сохранить').click()
  await expect(page.getByText('Не удалось сохранить итог за день')).toHaveCount(1)
  await button(page, 'Сохранить').click()
  await expect(today(page)).toContainText('1 700 ккал')
  await button(today(page), 'Удалить итог за день').click()
  await expect(today(page)).toContainText('Ещё не внесён')

  // Back to single products, where the entries must be as many as before the switch, although a
  // total was recorded and deleted in between.
  await button(page, 'Дневник: итог за день').click()
  await page.getByRole('radio', { name: 'Подробно' }).check()
  await button(page, 'Сохранить').click()
  await expect(banana).toHaveCount(before)
})

test('what the client reads beside their targets', async ({ page, request }) => {
  await openTab(page, request, 'Соколова')
  await button(page, 'Рекомендации, добавки и вода').click()
  const advice = page.getByRole('main')
  // The dialog is expected to hold one field, an input or a textarea depending on the section;
  // fill would fail if several matched.
  const edit = async (title: string, text: string): Promise<void> => {
    await button(page, `Редактировать: ${title}`).click()
    await page.getByRole('dialog').locator('input, textarea').fill(text)
    await button(page, 'Сохранить').click()
    await expect(page.getByRole('dialog')).toHaveCount(0)
  }
  await edit('Добавки', 'Магний\n\n  Омега-3  ')
  await expect(page.getByText('Магний\nОмега-3')).toBeVisible()
  await edit('Заметки тренера', 'Больше овощей')
  await expect(advice).toContainText('Больше овощей')
  // An empty amount of water is accepted: the page calls it not specified, and the field opens
  // with 0 the next time.
  await edit('Вода', '')
  await expect(advice).toContainText('Не указано')
  await button(page, 'Редактировать: Вода').click()
  await expect(page.getByLabel('Объём')).toHaveValue('0')
})

test('each of the readings fails and recovers by itself', async ({ page, request }) => {
  const { clientId } = await openTab(page, request, 'Соколова')
  await button(page, 'История целей КБЖУ').click()
  const diary = `*/food-diary/clients/${clientId}`
  // Pairs the request behind each section with the message shown when it fails.
  const readings = {
    [`*/nutrition-plans/${clientId}`]: 'Не удалось загрузить план питания',
    [`${diary}/day/*`]: 'Не удалось загрузить записи за сегодня',
    [`${diary}/week-adherence`]: 'Не удалось загрузить соблюдение целей',
    [`${diary}/summary`]: 'Не удалось загрузить статистику питания',
    [`${diary}/target-history`]: 'Не удалось загрузить историю целей',
  }
  // Fails one reading at a time. A single alert and the enabled button show that the other
  // sections are not affected.
  for (const [path, failure] of Object.entries(readings)) {
    await setFault(request, { method: 'GET', path, status: 500 })
    // The reload makes the page ask again under the fault. It also closes the history of targets,
    // which has to be opened once more for its own reading.
    await page.reload()
    await button(page, 'История целей КБЖУ').click()
    await expect(page.getByText(failure)).toBeVisible()
    await expect(page.getByRole('alert')).toHaveCount(1)
    await expect(button(page, 'Добавить за клиента')).toBeEnabled()
    // Without a limit on its uses the fault would hit the retry too, and would remain for the next
    // round.
    await request.delete('/_control/faults')
    await button(page, 'Повторить').click()
    await expect(page.getByText(failure)).toHaveCount(0)
  }
})

test('a signal leads to the diary of its client', async ({ page, isMobile }) => {
  await signIn(page, TRAINER)
  await page.goto('/clients/at-risk')
  // On a phone the client's signals have to be opened before the link to the diary can be reached.
  if (isMobile) await button(page, 'Сигналы: Артём Белов').click()
  await page.getByRole('link', { name: 'Открыть дневник' }).first().click()
  // Any id is accepted, because the test follows the first link without knowing the id of its
  // client.
  await expect(page).toHaveURL(/\/clients\/[^/]+\/nutrition$/)
  await expect(button(page, 'Добавить за клиента')).toBeVisible()
})
