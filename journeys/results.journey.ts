/*
 * Follows a trainer through the results in one long test whose steps build on each other: an
 * exercise recorded for a client shows up in the list, gets feedback, and the list keeps its place
 * through a dialog and a visit to another page. Locators such as today and card are looked up anew
 * at each use, so they outlast these changes of page. On mobile some steps take another way to the
 * same result.
 */
import { expect, test } from './support/journey'
import { signIn } from './support/signIn'
import { BENCH, press } from './support/workout'

const TRAINER = 'trainer@palvano.test'

test('a trainer reads what was just recorded, answers, and comes back to the same place', async ({
  page,
  request,
  isMobile,
}) => {
  const area = page.getByRole('main')
  const readOffset = () => area.evaluate(({ scrollTop }) => scrollTop)
  const openSection = async (name: string) => {
    // On mobile the links of the sections have to be opened first.
    if (isMobile) await page.getByRole('button', { name: 'Ещё' }).click()
    await page.getByRole('link', { name, exact: true }).click()
  }
  await signIn(page, TRAINER)
  await openSection('Результаты')
  const today = page.getByRole('article').filter({ hasText: 'Анна Ковалёва' }).first()
  // The list is read once before anything is recorded, so the "1/6" further down proves that it
  // was brought up to date.
  await expect(page.getByRole('article').first()).toBeVisible()

  await page.getByRole('link', { name: 'Запись', exact: true }).click()
  const anna = page.getByRole('article').filter({ hasText: 'Анна Ковалёва' })
  // Narrows to the visible button, since a click fails when a hidden one matches as well.
  await anna
    .getByRole('button', { name: /^Записать/ })
    .filter({ visible: true })
    .click()
  await press(page, BENCH, 'Выполнено')
  await page.getByRole('link', { name: 'Назад к записи' }).click()
  await openSection('Результаты')
  await expect(today).toContainText('1/6')
  const opener = today.getByRole('button')
  // A tap on the card beside its button must open the results too; elsewhere the keyboard does it.
  if (isMobile) await today.click({ position: { x: 20, y: 90 } })
  else await opener.press('Enter')
  const results = page.getByRole('dialog', { name: /^Результаты/ })
  await expect(results).toContainText('Анна Ковалёва')
  await expect(results).toContainText(BENCH)
  await results.getByRole('textbox').fill('Лопатки сведены, вес оставляем')
  await results.getByRole('button', { name: 'Отправить фидбек' }).click()
  await expect(results.getByRole('button', { name: 'Изменить' })).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(opener).toBeFocused()

  await page.getByRole('button', { name: '30 дней' }).click()
  await expect(page.getByRole('article').first()).toBeVisible()
  await area.evaluate((element) => element.scrollTo(0, 9000))
  const card = page.getByRole('article').filter({ hasText: 'Дмитрий Орлов' }).first()
  // Rows that have left the screen are still being taken away.
  await expect(() => card.scrollIntoViewIfNeeded()).toPass()
  // Taken after scrolling to the card, which may itself move the list. Both returns below are
  // measured against this value.
  const offset = await readOffset()
  // The text of the button is the day, which the dialog repeats in its name.
  const day = await card.getByRole('button').innerText()
  await card.getByRole('button').click()
  await expect(page.getByRole('dialog', { name: `Результаты: ${day}` })).toBeVisible()
  await page.goBack()
  await expect(page.getByRole('dialog')).toBeHidden()
  expect(await readOffset()).toBe(offset)
  await card.getByRole('link').click()
  await expect(page.getByRole('heading', { level: 1, name: 'Дмитрий Орлов' })).toBeVisible()
  await page.goBack()
  await expect(card).toBeInViewport()
  expect(await readOffset()).toBe(offset)

  await request.post('/_control/outage', { data: { api: true } })
  await page.getByRole('button', { name: '14 дней' }).click()
  await expect(page.getByRole('alert')).toContainText('Записи тренировок не потеряны')
  // Nothing is clicked after the outage, so the page has to ask again by itself.
  await request.post('/_control/outage', { data: { api: false } })
  await expect(page.getByRole('article').first()).toBeVisible()
})
