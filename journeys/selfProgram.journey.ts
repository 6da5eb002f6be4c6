/*
 * Drives a trainer's own program through the browser, from an empty draft to its deletion on a
 * desktop, and then the changing of an archived program on a phone. A `Session` talks to the API
 * beside the page, to prepare data, to learn ids and to check the outcome. Posts to
 * `/_control/faults` make chosen addresses fail or lose their answers. The steps build on one
 * another: the day must exist before an exercise is added, and activation must come before the
 * workout link can be expected.
 */
import type { Page } from '@playwright/test'

import type { SelfProgramHistoryItem, SelfTrainingProgram } from '@/domain/program'

import { readBody } from './support/answers'
import { expect, test } from './support/journey'
import { pressUnlessGone } from './support/pressUnlessGone'
import { Session } from './support/session'
import { signIn } from './support/signIn'

const TRAINER = 'trainer@palvano.test'

/**
 * Playwright matches a name as a case-insensitive substring by default. With `exact`, a short name
 * such as 'Мои' cannot hit a longer label that contains it.
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const days = (page: Page) =>
  page.getByRole('region', { name: 'Тренировочные дни' }).getByRole('listitem')
const workoutLink = (page: Page) => page.getByRole('link', { name: 'Записать тренировку' })

/**
 * The menu item is looked up on the whole page, not inside the day, so this relies on one day menu
 * being open at a time.
 */
async function choose(page: Page, day: string, action: string): Promise<void> {
  await button(page, `Действия с днём ${day}`).click()
  await page.getByRole('menuitem', { name: action, exact: true }).click()
}

test('a trainer fills an own program from nothing, and changes it while it runs', async ({
  page,
  request,
  isMobile,
}) => {
  // The two tests split the devices: this one runs on desktop projects, the next one on mobile
  // projects.
  test.skip(isMobile, 'the days look as those of clients’ programs do, which are played on phones')
  const trainer = await Session.start(request, TRAINER)
  // The 'sv' locale writes dates as YYYY-MM-DD, the form that `startDate` has in the API. The
  // fixed time zone keeps the day independent of the machine that runs the test.
  const startDate = new Date().toLocaleDateString('sv', { timeZone: 'Europe/Moscow' })
  const program = { name: 'Своя весна', splitId: 5, weeks: 4, startDate }
  const id = await readBody<string>(trainer.post('my-training/from-scratch', program))
  const path = `/api/v1.0/my-training/${id}`
  // `below` is appended to the address of the program: '' hits the program itself, '/days' its
  // days. `fault` is spread last, so its fields win over the defaults.
  const setFault = (method: string, below: string, fault: object) =>
    request.post('/_control/faults', { data: { method, path: `${path}${below}`, ...fault } })

  // Set before the sign-in, since the start page already prefetches the program.
  await setFault('GET', '', { status: 500 })
  // The address of the current program must fail too, or the page could be filled from that
  // answer. Neither fault has `times`, so they are removed by the DELETE before the retry.
  const current = { method: 'GET', path: '/api/v1.0/my-training', status: 500 }
  await request.post('/_control/faults', { data: current })
  await signIn(page, TRAINER)
  await page.goto(`/self-training/${id}`)
  await expect(page.getByText('Не удалось загрузить программу')).toBeVisible()
  await request.delete('/_control/faults')
  await pressUnlessGone(button(page, 'Повторить'))
  await expect(page.getByText('Нет тренировочных дней')).toBeVisible()

  // With `drop: 'after'` the server adds the day but the answer is lost, so the page has to
  // recover without adding a second one.
  await setFault('POST', '/days', { drop: 'after', times: 1 })
  await button(page, 'Добавить день').click()
  // Keys go to the focused element, so the test also needs the name field to take focus when the
  // day is added.
  await page.keyboard.type('Ноги')
  await page.keyboard.press('Enter')
  await expect(days(page)).toContainText(['НогиПонедельник'])
  // The list check above tolerates extra items. The refusal to delete the last day is what shows
  // that the lost answer left a single day and no duplicate.
  await choose(page, 'Ноги', 'Удалить день')
  await expect(page.getByText('Нельзя удалить единственный тренировочный день')).toBeVisible()

  await button(page, 'Силовое').click()
  const picker = page.getByRole('dialog', { name: 'Добавить упражнение' })
  await picker.getByRole('searchbox').fill('гакк')
  await picker.getByRole('button', { name: 'Гакк-приседания' }).click()
  await page.getByRole('spinbutton', { name: 'Подход 1, вес, кг' }).fill('90')
  await button(page, 'Сохранить').click()
  await expect(page.getByRole('article', { name: 'Гакк-приседания' })).toContainText('90')
  // Absence is checked after the saved exercise has appeared; on a page still loading, a count of
  // zero would pass at once and prove nothing.
  await expect(button(page, 'Заметка тренера')).toHaveCount(0)
  await expect(button(page, 'Добавить альтернативу')).toHaveCount(0)
  await expect(workoutLink(page)).toHaveCount(0)

  await button(page, 'Активировать').click()
  await expect(workoutLink(page)).toHaveAttribute('href', /\/self-training\/workout\//)
  // The copy is made while the program runs. It must open under its own heading and carry the 90
  // kg entered in the original day.
  await choose(page, 'Ноги', 'Дублировать день')
  await expect(page.getByRole('heading', { name: 'Ноги (копия)' })).toBeVisible()
  await expect(page.getByRole('article', { name: 'Гакк-приседания' })).toContainText('90')
  await page.getByRole('combobox', { name: 'Режим расписания программы' }).click()
  await page.getByRole('option', { name: 'По частоте' }).click()
  // Switching the schedule mode replaces the weekday: what read 'НогиПонедельник' now reads 'Ноги1
  // раз/нед.', name and frequency joined without a space.
  await expect(days(page)).toContainText(['Ноги1 раз/нед.', 'Ноги (копия)1 раз/нед.'])

  await button(page, 'Удалить программу').click()
  await page.getByRole('alertdialog').getByRole('button', { name: 'Удалить' }).click()
  await expect(page).toHaveURL('/self-training')
  // 204 is the answer when there is no current program, so no earlier one has taken the place of
  // the deleted one.
  expect((await trainer.get('my-training')).status()).toBe(204)
})

test('a past program of one’s own can be changed, and nobody trains by it', async ({
  page,
  request,
  isMobile,
}) => {
  test.skip(!isMobile, 'played on phones')
  const trainer = await Session.start(request, TRAINER)
  const current = await readBody<SelfTrainingProgram>(trainer.get('my-training'))
  const history = await readBody<SelfProgramHistoryItem[]>(trainer.get('my-training/history'))
  // The history lists the current program as well, so it has to be passed over to reach a past
  // one.
  const past = history.find(({ id }) => id !== current.id)
  await signIn(page, TRAINER)
  await page.goto('/programs')
  await page.getByRole('tab', { name: 'Архив' }).click()
  await button(page, 'Мои').click()
  await page.getByRole('link', { name: past?.name }).click()
  await expect(page.getByRole('heading', { name: past?.name })).toBeVisible()
  await expect(workoutLink(page)).toHaveCount(0)
  await choose(page, 'Тяни', 'Переименовать')
  await page.keyboard.type('Спина')
  await page.keyboard.press('Enter')
  await expect(days(page).nth(1)).toContainText('Спина')

  // The counterpart of the zero count above: the same locator finds the link on the current
  // program, so its absence there comes from the program being past.
  await page.goto(`/self-training/${current.id}`)
  await expect(workoutLink(page)).toBeVisible()
})
