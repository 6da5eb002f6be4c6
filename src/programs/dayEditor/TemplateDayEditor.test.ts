/*
 * Works through the editor for a template's days in a browser page, against a fake service that
 * keeps the days in memory. A write is noted in `writes`, then refused, carried out, or carried
 * out with its answer lost, depending on `refused` and `unanswered`. The page reads the template
 * through its query, so changes made by the service come back the way they would in use. Tests
 * compare the notes with the requests they expect, in order, and the screen with what the user
 * should still see.
 */
import { VueQueryPlugin } from '@tanstack/vue-query'
import { beforeEach, expect, test } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page, userEvent } from 'vitest/browser'
import { defineComponent, h, ref } from 'vue'

import { setErrorToaster } from '@/core/errorToast'
import { createAppQueryClient } from '@/core/queryClient'
import type { TrainingDay } from '@/domain/program'
import type { ScheduleMode } from '@/domain/schedule'
import { startFakeService } from '@/testing/fakeService'
import { ConfirmDialog } from '@/ui/confirm'
import { TooltipProvider } from '@/ui/tooltip'

import { dayOf } from '../client/program.fixture'
import { benchPress } from '../entry.fixture'
import { useProgramTemplate } from '../queries'
import TemplateDayEditor from './TemplateDayEditor.vue'

/**
 * Lives outside the page, so a test can switch the schedule while the editor is open. The template
 * from the service goes on saying 1.
 */
const scheduleModeId = ref<ScheduleMode>(1)
let days: TrainingDay[]
/**
 * Method and path after the template's id, with the parsed body. Refused writes are noted too.
 */
let writes: [request: string, body: unknown][]
let errors: string[]
/** The path whose writes are refused. */
let refused: string | undefined
/** The path whose writes are done, but whose answers are lost. */
let unanswered: string | undefined

const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true })
/**
 * The second heading of level 3 belongs to the selected day. Its text is the day's number directly
 * followed by its name, as in "3День 3".
 */
const selected = () => page.getByRole('heading', { level: 3 }).nth(1)

/**
 * Stands in for the screen around the editor. It shows the editor once the template has loaded,
 * with the confirm dialog that deletions need.
 */
const Page = defineComponent(() => {
  const { data: template } = useProgramTemplate('t')
  return () =>
    h(TooltipProvider, () => [
      template.value &&
        h(TemplateDayEditor, {
          template: template.value,
          scheduleModeId: scheduleModeId.value,
          clientFeedbackModeId: 1,
        }),
      h(ConfirmDialog),
    ])
})

/**
 * Carries out the writes that change the list of days. A PUT passes through without effect, so
 * reading the template again returns the old values, which the tests on kept input rely on.
 */
function work(method: string, path: string, body: Partial<TrainingDay>): void {
  if (method === 'POST') {
    const copied = days.find(({ id }) => path === `/days/${id}/duplicate`)
    const name = copied ? { name: `${copied.name} (копия)` } : body
    // New days and copies go to the end: with three days present, the next gets id "4" and order
    // 4.
    days.push(dayOf(`${days.length + 1}`, { ...name, order: days.length + 1 }))
  }
  if (method === 'DELETE') {
    // Numbers the remaining days from 1 again, so no gap is left. The path is matched by its
    // ending, which suits the one-digit ids used here.
    days = days
      .filter(({ id }) => !path.endsWith(id))
      .map((day, index) => ({ ...day, order: index + 1 }))
  }
}

beforeEach(async () => {
  days = ['1', '2', '3'].map((id, index) => dayOf(id, { name: `День ${id}`, order: index + 1 }))
  writes = []
  errors = []
  refused = undefined
  unanswered = undefined
  scheduleModeId.value = 1
  setErrorToaster((text) => errors.push(text))
  await startFakeService(async (request) => {
    const path = request.url.split('/templates/t')[1] ?? ''
    if (request.method === 'GET') return { id: 't', scheduleModeId: 1, trainingDays: [...days] }
    // An empty body is read as null, since an empty text isn't valid JSON.
    const body = JSON.parse((await request.text()) || 'null')
    writes.push([`${request.method} ${path}`, body])
    // The order decides what a failure means. A refusal comes before the work, so nothing has
    // changed; a lost answer comes after it, so the change is there although the request fails.
    if (path === refused) return new Response(null, { status: 500 })
    work(request.method, path, body)
    if (path === unanswered) throw new TypeError('Failed to fetch')
    return new Response(null, { status: 204 })
  })
})

/**
 * A test passes its own query client when it has to make the page read the template again.
 */
const show = (queryClient = createAppQueryClient()) =>
  render(Page, { global: { plugins: [[VueQueryPlugin, { queryClient }]] } })

async function choose(day: string, entry: string): Promise<void> {
  await button(`Действия с днём ${day}`).click()
  await page.getByRole('menuitem', { name: entry }).click()
}

// The refused name stays in its field. After Escape the day is renamed to its stored name with
// spaces around it, which counts as no change, so there is still one write and one error at the
// end.
test('a name is sent alone, and kept when it is refused', async () => {
  await show()
  refused = '/days/1'
  await button('День 1').click()
  await userEvent.keyboard('Ноги{Enter}')
  await expect.element(page.getByLabelText('Название дня')).toHaveValue('Ноги')
  await page.getByLabelText('Название дня').click()
  await userEvent.keyboard('{Escape}')
  await choose('День 1', 'Переименовать')
  await userEvent.keyboard(' День 1 {Enter}')
  await expect.element(button('День 1')).toHaveFocus()
  expect(writes).toEqual([['PUT /days/1', { name: 'Ноги' }]])
  expect(errors).toEqual(['Не удалось переименовать день'])
})

// By weekdays the seventh day gets 0 and the eighth starts again at 1, which is Monday. By
// frequency a new day has no weekday and comes once a week.
test.each<[string, ScheduleMode, number, object]>([
  ['a seventh day', 1, 6, { name: 'День 7', dayOfWeek: 0, timesPerWeek: null }],
  ['an eighth day', 1, 7, { name: 'День 8', dayOfWeek: 1, timesPerWeek: null }],
  ['a day by frequency', 2, 3, { name: 'День 4', dayOfWeek: null, timesPerWeek: 1 }],
])('%s is added at once, and selected', async (_, mode, count, body) => {
  scheduleModeId.value = mode // chosen in the header, but not saved yet
  days = Array.from({ length: count }, (_, index) => dayOf(`${index + 1}`, { order: index + 1 }))
  await show()
  await button('Добавить день').click()
  await expect.element(selected()).toHaveTextContent(`${count + 1}День ${count + 1}`)
  expect(writes).toEqual([['POST /days', body]])
})

// The service has already added the day when its answer gets lost. The editor has to find it in
// the list it reads again, without telling of an error. Four days, not five, show that the request
// wasn't repeated.
test.each([
  ['a new day', '/days', () => button('Добавить день').click(), 'День 4'],
  ['a copy', '/days/1/duplicate', () => choose('День 1', 'Дублировать день'), 'День 1 (копия)'],
])('%s whose answer is lost is found, and selected', async (_, path, press, name) => {
  unanswered = path
  await show()
  await press()
  await expect.element(selected()).toHaveTextContent(`4${name}`)
  expect(days).toHaveLength(4)
  expect(errors).toEqual([])
})

test('a day shows how often it comes as soon as another schedule is chosen', async () => {
  // The day has a weekday but no frequency, so the switch has to show once a week by itself.
  days = [dayOf('1', { dayOfWeek: 1 })]
  await show()
  const schedule = page.getByRole('combobox')
  await expect.element(schedule).toHaveTextContent('Понедельник')
  scheduleModeId.value = 2
  await expect.element(schedule).toHaveTextContent('1 раз/нед.')
})

test('the next day is selected in place of a deleted one, which comes back if refused', async () => {
  await show()
  await button(/^3 /).click()
  refused = '/days/3'
  // The first round is refused, so day 3 is selected again. The second deletes it and the third
  // deletes day 2, and since these are last in the list, the day before is selected each time.
  for (const expected of ['3День 3', '2День 2', '1День 1']) {
    // Cuts off the leading number: "3День 3" becomes the name "День 3" that the menu goes by.
    await choose(selected().element().textContent.slice(1), 'Удалить день')
    await button('Удалить').click()
    await expect.element(selected()).toHaveTextContent(expected)
    // The dialog has to be gone before the next round opens it again.
    await expect.poll(() => page.getByRole('alertdialog').elements()).toHaveLength(0)
    refused = undefined
  }
  expect(errors).toEqual(['Не удалось удалить день'])
  // The last remaining day can't be deleted: no question opens, and the writes stay at the three
  // of the loop.
  await choose('День 1', 'Удалить день')
  await expect.element(page.getByRole('alertdialog')).not.toBeInTheDocument()
  expect(writes).toHaveLength(3)
})

// The note is compared without surrounding spaces, so " Плечо " equals the stored one and isn't
// sent. A blank note is sent as null. The prescription goes first in both cases.
test.each([
  ['nothing new', ' Плечо ', []],
  ['an emptied one', ' ', [{ note: null }]],
])('the coach note is saved after the prescription: %s', async (_, typed, expected) => {
  days = [dayOf('1', { exercises: [{ ...benchPress, note: 'Плечо' }] })]
  await show()
  await button('Редактировать параметры').click()
  await page.getByLabelText('Заметка тренера').fill(typed)
  await button('Сохранить').click()
  await expect.element(page.getByLabelText('Заметка тренера')).not.toBeInTheDocument()
  expect(writes).toEqual([
    ['PUT /days/1/exercises/bench-press', expect.objectContaining({ sets: 3, repsMin: 8 })],
    ...expected.map((body) => ['PUT /days/1/exercises/bench-press/note', body]),
  ])
})

// The prescription is accepted and the note is refused. The service still returns the old
// prescription, so the 5 in the field shows that the typed values weren't replaced by a new
// reading.
test('a refused note keeps the form open with all that was typed', async () => {
  days = [dayOf('1', { exercises: [benchPress] })]
  refused = '/days/1/exercises/bench-press/note'
  await show()
  await button('Редактировать параметры').click()
  await page.getByLabelText('Подход 1, минимум повторений').fill('5')
  await page.getByLabelText('Заметка тренера').fill('Беречь плечо')
  await button('Сохранить').click()
  await expect.poll(() => errors).toEqual(['Не удалось обновить параметры'])
  await expect.element(page.getByLabelText('Подход 1, минимум повторений')).toHaveValue('5')
  await expect.element(page.getByLabelText('Заметка тренера')).toHaveValue('Беречь плечо')
})

const PRESS = '/days/1/exercises/bench-press'
const field = page.getByLabelText('Подход 1, минимум повторений')

// Leaving the form first saves it, and a refused save stops the step that was asked for. Selecting
// another day sends nothing of its own, so its list of further requests is empty.
test.each([
  ['another day', () => button(/^2 /).click(), []],
  ['a copy', () => choose('День 1', 'Дублировать день'), ['POST /days/1/duplicate']],
])('%s waits for what was typed, and is refused with it', async (_, goOn, next) => {
  await page.viewport(1280, 800)
  days = [dayOf('1', { name: 'День 1', exercises: [benchPress] }), dayOf('2', { order: 2 })]
  await show()
  await button('Редактировать параметры').click()
  await expect.element(field).toHaveFocus()
  await userEvent.keyboard('6') // replaces the selected 8

  refused = PRESS
  await goOn()
  await expect.poll(() => writes).toHaveLength(1)
  // The button is enabled again once the refused save has ended; the second attempt must not start
  // before that.
  await expect.element(button('Сохранить')).toBeEnabled()
  await expect.element(field).toHaveValue('6')
  refused = undefined
  await goOn()
  await expect.element(field).not.toBeInTheDocument()
  const save = `PUT ${PRESS}`
  // Two saves, the refused and the repeated one, and after them the copy if one was asked for. The
  // copy isn't requested during the first attempt.
  await expect.poll(() => writes.map(([request]) => request)).toEqual([save, save, ...next])
  expect(writes[1]?.[1]).toMatchObject({ repsMin: 6, repsMax: 12 })
})

test('loads changed on another device are not taken back by a form that was open', async () => {
  const queryClient = createAppQueryClient()
  // Changes the stored loads as another device would; the page learns of it at the next reading.
  const plan = (restSeconds: number, repsMin = 8) => {
    const prescription = { ...benchPress.prescription, restSeconds, repsMin }
    days = [dayOf('1', { exercises: [{ ...benchPress, prescription }] })]
  }
  plan(120)
  await show(queryClient)
  await button('Редактировать параметры').click()
  await expect.element(field).toHaveFocus()

  plan(90, 5)
  await queryClient.invalidateQueries()
  // Nothing has been typed yet, so the open form takes over the new 5.
  await expect.element(field).toHaveValue('5')
  await field.fill('6')
  // Now the field has been edited, and a reading that brings 4 must leave the typed 6 alone.
  plan(90, 4)
  await queryClient.invalidateQueries()
  await button('Сохранить').click()
  await expect.poll(() => writes).toHaveLength(1)
  // The typed value is sent together with the newest rest of 90 seconds, not the 120 that the form
  // was opened with.
  expect(writes[0]?.[1]).toMatchObject({ restSeconds: 90, repsMin: 6 })
})

// Opening the second exercise sends off the first one's value, which is refused while the user
// already types in the second. Both forms have to keep their own values, and one failure must not
// hold up the other save.
test('another exercise opens at the pressed number while the one before is on its way', async () => {
  const exercises = [benchPress, { ...benchPress, id: 'dips', exerciseName: 'Брусья', order: 2 }]
  days = [dayOf('1', { exercises }), dayOf('2', { order: 2 })]
  refused = PRESS
  await show()
  await page.getByRole('cell', { name: '8-12' }).first().click()
  await userEvent.keyboard('6')
  const dips = page.getByRole('article', { name: 'Брусья' })
  // Row 0 holds the headings, so row 2 is the second set; this is why set number 2 is expected
  // with 45 seconds.
  await dips.getByRole('row').nth(2).getByRole('cell', { name: '2 мин' }).click()
  await userEvent.keyboard('45{Control>}{Enter}{/Control}')
  await expect.element(button('Силовое')).toHaveFocus()
  await expect.element(dips.getByRole('textbox')).not.toBeInTheDocument()
  // The refused value is still in its field, and is sent again with the next step.
  await expect.element(field).toHaveValue('6')
  refused = undefined
  // Going to another day saves the form that is still open, which sends the refused 6 a second
  // time.
  await button(/^2 /).click()
  await expect.element(field).not.toBeInTheDocument()
  const second = expect.objectContaining({ setNumber: 2, restSeconds: 45 })
  expect(writes).toEqual([
    [`PUT ${PRESS}`, expect.objectContaining({ repsMin: 6 })],
    [
      'PUT /days/1/exercises/dips',
      expect.objectContaining({ individualSetPrescriptions: expect.arrayContaining([second]) }),
    ],
    [`PUT ${PRESS}`, expect.objectContaining({ repsMin: 6 })],
  ])
})

// Two exercises of 3 sets make 6 in all. Both train the chest, which gets 6, and one also the
// triceps, which gets 3, so the muscles add up to more than the total.
test('an exercise counts for each of its muscles, and once in all', async () => {
  const muscleGroups = ['Грудь', 'Трицепс'].map((name, id) => ({ id, name }))
  const exercises = [benchPress, { ...benchPress, id: 'dips', muscleGroups }]
  days = [dayOf('1', { exercises }), dayOf('2', { order: 2, exercises: [] })]
  await show()
  // The text of the list runs together without separators. A day without exercises has no list,
  // hence undefined.
  const readTotals = () => document.querySelector('dl')?.textContent
  await expect.poll(readTotals).toBe('Всего6 подх.Грудь6Трицепс3')
  await button(/^2 /).click()
  await expect.poll(readTotals).toBeUndefined()
})
