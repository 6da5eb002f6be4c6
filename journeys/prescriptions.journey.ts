/*
 * Journeys in which a trainer edits the loads of the first exercise in a client's program. Before
 * each test a session finds the client and the page opens the program, so every test starts from
 * the same four sets. The tests then work through the set editor, the alternatives and the copying
 * of a program, and mostly compare the resulting table row by row through expectSets.
 */
import type { Page } from '@playwright/test'

import { findClient } from './support/answers'
import { expect, test } from './support/journey'
import { Session } from './support/session'
import { signIn } from './support/signIn'

const TRAINER = 'trainer@palvano.test'

/**
 * Limited to the first article, since other exercises on the page can have buttons with the same
 * names.
 */
const button = (page: Page, name: string) =>
  page.getByRole('article').first().getByRole('button', { name, exact: true })

/**
 * Compares the accessible name of each row, in which the cells are joined by spaces: "1 6-8 42.5
 * …" is set 1 with 6 to 8 repetitions at 42.5 kg. The count is checked first, so that a surplus
 * row fails too.
 */
async function expectSets(page: Page, ...sets: string[]): Promise<void> {
  const rows = page.getByRole('article').first().getByRole('table').locator('tbody tr')
  await expect(rows).toHaveCount(sets.length)
  for (const [index, set] of sets.entries()) {
    await expect(rows.nth(index)).toHaveAccessibleName(set)
  }
}

/** Opens the first exercise of an active program, with four sets of 6 to 8 repetitions. */
test.beforeEach(async ({ page, request }) => {
  // The API session is only needed to look up the id of the client. The page signs in separately.
  const trainer = await Session.start(request, TRAINER)
  const clientId = await findClient(trainer, { searchTerm: 'Ковалёва' })
  await signIn(page, TRAINER)
  await page.goto(`/clients/${clientId}/program`)
})

test('loads are planned set by set', async ({ page, isMobile }) => {
  const exercise = page.getByRole('article').first()
  // The exercise is visible without much scrolling: within 1.5 screens on phones.
  if (isMobile) await expect.poll(async () => (await exercise.boundingBox())?.y).toBeLessThan(1266)
  else await expect(exercise).toBeInViewport({ ratio: 1 })

  const choose = async (set: number, technique: string) => {
    await page.getByRole('combobox', { name: `Подход ${set}, техника выполнения` }).click()
    await page.getByRole('option', { name: technique }).click()
  }
  await button(page, 'Редактировать параметры').click()
  // Four sets become three here, so the set added further down is a new fourth one.
  await button(page, 'Уменьшить число подходов').click()
  await page.getByLabel('Подход 2, вес, кг').fill('40')
  await choose(3, 'Дроп-сет')
  // Added after the third set has got its technique: the new set repeats the last one, which is
  // why rows 3 and 4 are expected to be alike.
  await button(page, 'Добавить подход').click()
  // A decimal comma is accepted and shown as a point, 42.5.
  await page.getByLabel('Подход 1, вес, кг').fill('42,5')
  // Emptying the field takes back the 40 typed before, and the table shows "--" for a set without
  // a load.
  await page.getByLabel('Подход 2, вес, кг').fill('')
  await button(page, 'Сохранить').click()
  await expect(page.getByText('Параметры обновлены')).toBeVisible()

  const planned = ['1 6-8 42.5 8 2 2м 30с', '2 6-8 -- 8 2 2м 30с', '3 6-8 30 10 0', '4 6-8 30 10 0']
  await expectSets(page, ...planned)
  // The same rows after a reload show that the plan was stored and not just displayed.
  await page.reload()
  await expectSets(page, ...planned)
})

test('the first press into a number replaces it, the second one goes on in it', async ({
  page,
}) => {
  const repetitions = page.getByLabel('Подход 1, минимум повторений')
  await button(page, 'Редактировать параметры').click()
  // The first press selects the whole number, so 5 replaces it. The second press leaves the caret
  // in the text, so 0 typed at the end makes 50 and not 0.
  await repetitions.click()
  await page.keyboard.type('5')
  await expect(repetitions).toHaveValue('5')
  await repetitions.click()
  await repetitions.press('End')
  await page.keyboard.type('0')
  await expect(repetitions).toHaveValue('50')
})

test('an alternative gets loads of its own, and takes the main place with them', async ({
  page,
}) => {
  await button(page, 'Альтернативы 2').click()
  await button(page, 'Переопределить предписание').first().click()
  // The alternative starts with the four sets of the main exercise, and three presses (4, 3, 2)
  // leave one.
  for (let sets = 4; sets > 1; sets--) await button(page, 'Уменьшить число подходов').click()
  await page.getByLabel('Подход 1, вес, кг').fill('16')
  await button(page, 'Сохранить').click()
  await expect(page.getByText('Предписание альтернативы обновлено')).toBeVisible()
  await expect(page.getByText('Отдельное предписание')).toBeVisible()

  await button(page, 'Сделать основным').first().click()
  // The confirmation has a button with the same name as the one just pressed, so the search is
  // limited to the dialog.
  await page.getByRole('alertdialog').getByRole('button', { name: 'Сделать основным' }).click()
  await expect(page.getByText('Основное упражнение обновлено')).toBeVisible()
  // The main place now has the single set of the alternative at 16 kg, not the four sets of
  // before, and the former main exercise is listed among the alternatives.
  await expectSets(page, '1 6-8 16 8 2 2м 30с')
  await expect(page.getByRole('listitem').filter({ hasText: 'Жим штанги лёжа' })).toBeVisible()
})

test('a copy has what was typed last, and who leaves is asked', async ({ page }) => {
  const weight = page.getByLabel('Подход 1, вес, кг')
  // Pressing a cell of the table opens the editor at that number. Several cells can match, so the
  // first is taken.
  const press = (number: string) =>
    page.getByRole('article').first().getByRole('cell', { name: number }).first().click()
  await press('37.5')
  await weight.fill('61')
  // Nothing has been saved by hand: the copy must wait for the 61 that is still in the editor and
  // take it over.
  await page.getByRole('button', { name: 'Новый мезоцикл' }).click()
  await page.getByRole('button', { name: 'Скопировать текущую' }).click()
  await expect(page.getByText('Черновик следующего мезоцикла создан')).toBeVisible()
  await press('61')
  await weight.fill('62')

  // Following a link with an unsaved number asks first. «Вернуться» must keep the 62 in the field,
  // and «Закрыть» must really leave.
  const leave = async (answer: string) => {
    await page.getByRole('link', { name: 'Обзор' }).click()
    await page.getByRole('alertdialog').getByRole('button', { name: answer }).click()
  }
  await leave('Вернуться')
  await expect(weight).toHaveValue('62')
  await leave('Закрыть')
  await expect(weight).toBeHidden()
})
