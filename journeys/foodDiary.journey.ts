/*
 * Follows a client through the food diary in a browser: adding food, changing amounts, moving
 * entries between meals and planning days ahead. Most tests open the diary with `openDiary`, add
 * food with `choose` or `add`, and look at the meal or the day's total. Lost answers, delays and
 * outages are ordered through `control`, and the browser's clock is moved to let days pass.
 * Dragging is done with a finger or a mouse, depending on the device. Steps that depend on a
 * position measure it just before use, because the page scrolls in between.
 */
import type { APIRequestContext, Locator, Page } from '@playwright/test'

import { expect, test } from './support/journey'
import { signIn } from './support/signIn'
import { startTouch } from './support/touch'

const CLIENT = 'client@palvano.test'
const ENTRIES = '/api/v2.0/my/food-diary/entries'

const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true })
const meal = (page: Page, name: string) =>
  page.locator('section', { has: page.getByRole('heading', { name, exact: true }) })
const entry = (page: Page, name: string) =>
  page.getByRole('main').getByRole('listitem').filter({ hasText: name })
const total = (page: Page) => page.getByRole('region', { name: 'Питание за выбранный день' })

const control = (request: APIRequestContext, name: string, data: object) =>
  request.post(`/_control/${name}`, { data })

async function openDiary(page: Page, email = CLIENT): Promise<void> {
  await signIn(page, email)
  await page.getByRole('link', { name: 'Питание' }).click()
  await expect(page.getByRole('heading', { level: 1, name: 'Дневник питания' })).toBeVisible()
}

/**
 * Leaves the dialog open and returns it, so that a caller can change the amount or break the
 * connection before confirming. `food` becomes part of a regular expression, so characters with a
 * special meaning there would have to be escaped.
 */
async function choose(page: Page, food: string, mealName: string): Promise<Locator> {
  await button(page, `Добавить в ${mealName}`).click()
  await page.getByRole('searchbox').fill(food)
  await button(page, new RegExp(`^${food}`))
    .first()
    .click()
  return page.getByRole('dialog', { name: food })
}

async function add(page: Page, food: string, mealName: string): Promise<void> {
  const picker = await choose(page, food, mealName)
  await picker.getByRole('button', { name: 'Добавить', exact: true }).click()
  await expect(picker).toBeHidden()
}

/**
 * Despite the name, the point lies 60 pixels from the left edge and halfway down: a box at x 20, y
 * 100 with height 40 gives 80 and 120. Near the left it still falls on the text of a wide heading.
 */
const centerOf = async (thing: Locator) => {
  const box = await thing.boundingBox()
  return { x: (box?.x ?? 0) + 60, y: (box?.y ?? 0) + (box?.height ?? 0) / 2 }
}

test('an entry is carried to a meal beyond the edge of the screen', async ({ page, isMobile }) => {
  await openDiary(page)
  await button(page, 'Предыдущий день').click()
  const first = meal(page, 'Завтрак').getByRole('listitem').first()
  const name = await first.getByRole('heading').innerText()
  const target = meal(page, 'Перекус').getByRole('heading', { name: 'Перекус' })
  await expect(target).not.toBeInViewport()

  const from = await centerOf(first.getByRole('heading'))
  const bar = await page.getByRole('navigation', { name: 'Основная навигация' }).boundingBox()
  // Ten pixels above the navigation bar is close enough to the lower edge to make the page scroll
  // while the entry is held.
  const edge = { x: from.x, y: (bar?.y ?? 0) - 10 }
  const finger = await startTouch(page)
  const banner = page.getByText('Перенесите в нужный приём пищи и отпустите')
  if (isMobile) {
    await finger.down(from)
    // The finger rests until the banner says that the entry has been picked up; moving sooner
    // could count as scrolling. With a mouse the banner is awaited after the movement instead.
    await expect(banner).toBeVisible()
    await finger.move(from, edge)
  } else {
    await page.mouse.move(from.x, from.y)
    await page.mouse.down()
    await page.mouse.move(edge.x, edge.y, { steps: 5 })
    await expect(banner).toBeVisible()
  }
  await expect(target).toBeInViewport({ ratio: 1 })
  const middle = { x: from.x, y: 400 } // far from the edges, where the page would scroll
  if (isMobile) await finger.move(edge, middle)
  else await page.mouse.move(middle.x, middle.y, { steps: 5 })
  // The meal is measured after the entry has been taken away from the edge. A position from before
  // the scrolling would point at something else by now.
  const to = await centerOf(target)
  if (isMobile) {
    await finger.move(middle, to)
    await finger.up()
  } else {
    await page.mouse.move(to.x, to.y, { steps: 5 })
    await page.mouse.up()
  }

  await expect(page.getByText('Перенесено: перекус')).toBeVisible()
  await expect(banner).toBeHidden()
  // Letting go must not count as a tap on the entry, which would open a dialog.
  await expect(page.getByRole('dialog')).toBeHidden()
  await page.reload()
  await expect(meal(page, 'Перекус')).toContainText(name)
  await expect(meal(page, 'Завтрак')).not.toContainText(name)
})

test('an entry stays with the meal that it is held over, also near the edge', async ({
  page,
  isMobile,
}) => {
  test.skip(!isMobile, 'a browser scrolls by itself for a mouse')
  await openDiary(page)
  await button(page, 'Предыдущий день').click()
  const first = meal(page, 'Обед').getByRole('listitem').first().getByRole('heading')
  const name = await first.innerText()
  const dinner = meal(page, 'Ужин')
  const bar = await page.getByRole('navigation', { name: 'Основная навигация' }).boundingBox()
  const edge = bar?.y ?? 0
  // Scrolls until the lower end of the dinner section meets the navigation bar. With its bottom at
  // 900 and the bar at 700 the page moves by 200.
  await dinner.evaluate((section, edge) => {
    const distance = section.getBoundingClientRect().bottom - edge
    section.closest('main')?.scrollBy({ top: distance, behavior: 'instant' })
    // A finger that comes sooner only stops the page.
    return new Promise<void>((resolve) => {
      const rest = () => setTimeout(resolve, 100)
      // Scroll events of an inner element do not bubble, so the window sees them only in the
      // capture phase. They are sent with a later frame, which is why listening after `scrollBy`
      // is early enough.
      window.addEventListener('scroll', rest, { capture: true, once: true })
    })
  }, edge)

  const from = await centerOf(first)
  // This point is 30 pixels above the bar, still inside dinner but near enough to the edge for
  // scrolling to carry another meal under the finger.
  const to = { x: from.x, y: edge - 30 }
  const finger = await startTouch(page)
  await finger.down(from)
  await expect(page.getByText('Перенесите в нужный приём пищи и отпустите')).toBeVisible()
  await finger.move(from, to)
  await finger.move(to, to, 30) // a pause before the release
  await finger.up()
  await expect(dinner).toContainText(name)
})

test('what was eaten is written down, changed, moved and deleted', async ({ page }) => {
  await openDiary(page)
  await add(page, 'Банан', 'завтрак')
  await expect(page.getByText(/^Добавлено: Банан · \+\d+ ккал$/)).toBeVisible()
  await add(page, 'Кефир 1 %', 'завтрак')

  await button(page, 'Изменить количество: Банан').click()
  await page.getByLabel('Количество, г').fill('200')
  await page.keyboard.press('Enter')
  await expect(page.getByText('Количество и КБЖУ обновлены')).toBeVisible()
  // 200 g make 190 kcal, so the figure is calculated anew from the amount, at 95 kcal for 100 g.
  await expect(entry(page, 'Банан')).toContainText('190 ккал')

  const grip = button(page, 'Перенести в другой приём пищи: Банан')
  await grip.focus()
  // The first Enter picks the entry up, two steps down lead from breakfast to dinner, and the
  // second Enter puts it there.
  for (const key of ['Enter', 'ArrowDown', 'ArrowDown', 'Enter']) await page.keyboard.press(key)
  await expect(meal(page, 'Ужин')).toContainText('190 ккал')
  // The entry is now listed under another meal, and the focus has to follow it so that work with
  // the keyboard can go on.
  await expect(grip).toBeFocused()

  await button(page, 'Удалить запись: Кефир 1 %').click()
  await button(page, 'Подтвердить').click()
  await expect(entry(page, 'Кефир 1 %')).toBeHidden()
  // With the kefir deleted, the banana's 190 kcal are what remains of the day.
  await expect(total(page)).toContainText('190')
})

test('a lost answer adds nothing twice, and a failure takes nothing away', async ({
  page,
  request,
}) => {
  await openDiary(page)
  // The answer to the first attempt is dropped. Whether or not the page sends the food again, a
  // single entry must be the result.
  await control(request, 'faults', { method: 'POST', path: ENTRIES, drop: 'after', times: 1 })
  await add(page, 'Банан', 'завтрак')
  await expect(entry(page, 'Банан')).toHaveCount(1)

  // The failure comes a second late. In that time the banana is already shown under dinner, and
  // afterwards it has to return to breakfast.
  const move = { method: 'PATCH', path: `${ENTRIES}/*`, status: 500, delayMs: 1000, times: 1 }
  await control(request, 'faults', move)
  await button(page, 'Перенести в другой приём пищи: Банан').click()
  await page.getByRole('menuitem', { name: 'Ужин' }).click()
  await expect(meal(page, 'Ужин')).toContainText('Банан')
  await expect(meal(page, 'Завтрак')).toContainText('Банан')

  const picker = await choose(page, 'Яблоко', 'обед')
  // The outage begins once the food has been chosen, since the search needs a working service.
  await control(request, 'outage', { api: true })
  await picker.getByLabel('Количество, г').fill('135')
  await page.keyboard.press('Enter')
  await expect(page.getByText('Ответ сервера потерялся')).toBeVisible()
  // The dialog stays open with the typed amount, so nothing has to be entered again after the
  // failure.
  await expect(picker.getByLabel('Количество, г')).toHaveValue('135')
  await picker.getByRole('button', { name: 'Отмена' }).click()
  await expect(entry(page, 'Банан')).toBeVisible()
  // The other day has to be loaded and cannot be, yet the trainer's recommendations must stay on
  // the page beside the message.
  await button(page, 'Предыдущий день').click()
  await expect(page.getByText('Не удалось загрузить дневник за этот день')).toBeVisible()
  await expect(page.getByRole('heading', { name: 'Рекомендации тренера' })).toBeVisible()
  await control(request, 'outage', { api: false })
  // Nothing is pressed after the outage ends: the page has to recover by itself, and the longer
  // wait leaves room for its next attempt.
  await expect(total(page)).toBeVisible({ timeout: 30_000 })
})

test('food is seen with the answer, and not when the day has been read again', async ({
  page,
  request,
}) => {
  await openDiary(page)
  const picker = await choose(page, 'Банан', 'завтрак')
  // Reading the day takes four seconds from here on, while the dialog must close within three. It
  // therefore cannot be waiting for the day to be read again.
  await control(request, 'faults', {
    method: 'GET',
    path: '/api/*/my/food-diary/day/*',
    delayMs: 4000,
  })
  await picker.getByRole('button', { name: 'Добавить', exact: true }).click()
  await expect(picker).toBeHidden({ timeout: 3000 })
  await expect(entry(page, 'Банан')).toHaveCount(1)
  await button(page, 'Изменить количество: Банан').click()
  await expect(page.getByRole('dialog', { name: 'Изменить количество' })).toBeVisible()
})

test('a week ahead is planned, each day at its own address', async ({ page }) => {
  await openDiary(page)
  const next = button(page, 'Следующий день')
  for (let day = 1; day <= 7; day += 1) await next.click()
  // Seven days ahead is the furthest that can be planned, so the button is disabled after the
  // seventh press and not before.
  await expect(next).toBeDisabled()
  await expect(page.getByText('Запланировано заранее')).toBeVisible()
  await add(page, 'Банан', 'обед')
  await expect(total(page).getByRole('heading', { name: 'План' })).toBeVisible()
  // The address contains the chosen day. Opening the plain diary shows today, and the kept address
  // leads back to the planned day.
  const address = page.url()
  await page.goto('/c/nutrition')
  await expect(total(page).getByRole('heading', { name: 'За день' })).toBeVisible()
  await page.goto(address)
  await expect(entry(page, 'Банан')).toBeVisible()
})

test('a planned day goes on with the calendar, but not below food that is being added', async ({
  page,
}) => {
  // The clock is replaced before the diary opens, so that the page uses the controlled time from
  // its start.
  await page.clock.install()
  await openDiary(page)
  await button(page, 'Следующий день').click()
  const picker = await choose(page, 'Банан', 'обед')
  // If today is the 1st, the dialog was opened for the 2nd and the clock now says the 3rd. The
  // banana still belongs to the 2nd, and after saving the page moves on to the 3rd.
  await page.clock.fastForward('48:00:00')
  await picker.getByRole('button', { name: 'Добавить', exact: true }).click()
  await expect(picker).toBeHidden()
  await expect(page).toHaveURL(/nutrition$/)
  await expect(page.getByText('Запланировано заранее')).toBeHidden()
  await expect(entry(page, 'Банан')).toHaveCount(0)
  // One day back from the new today is the day for which the dialog was opened, and the banana has
  // to be there.
  await button(page, 'Предыдущий день').click()
  await expect(entry(page, 'Банан')).toHaveCount(1)

  await button(page, 'Следующий день').click()
  // From yesterday, two steps lead to tomorrow, a planned day again. After another 48 hours it
  // lies in the past, and a reload has to lead to the current day even though adding had begun.
  await button(page, 'Следующий день').click()
  await button(page, 'Добавить в обед').click()
  await page.clock.fastForward('48:00:00')
  await page.reload()
  await expect(page).toHaveURL(/nutrition$/)
})

test('a day can be one number', async ({ page }) => {
  await openDiary(page, 'grigory@palvano.test')
  await button(page, 'Внести').click()
  await page.getByLabel('Калории, ккал').fill('2350')
  await page.keyboard.press('Enter')
  // This hides the outer `total` within the test: a day kept as one number has a region with
  // another name.
  const total = page.getByRole('region', { name: 'Итог за день' })
  await expect(total).toContainText('2 350 ккал')
  await button(page, 'Удалить итог за день').click()
  await expect(total).toContainText('Ещё не внесён')
})
