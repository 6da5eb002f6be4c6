/*
 * Types whole training days without pausing and checks that the stored plan equals what was typed,
 * even when answers are slow or one is refused. Typist presses the keys and adds up an estimate of
 * the time a person would need; waiting for the server isn't counted. The stored days and the
 * typed ones are both turned into lines of text by readDays and describeWritten, whose formats
 * have to stay the same. Faults are set after the editor has loaded, so they affect the writing
 * and not the opening. Two more tests count taps on a phone and follow an exercise that the server
 * refuses.
 */
import type { Page } from '@playwright/test'

import type { Exercise } from '@/domain/exercise'
import type { AssignedProgram, ProgramPlan } from '@/domain/program'
import type { Page as ListPage } from '@/domain/programRequests'

import { findClient, readBody } from './support/answers'
import { expect, test } from './support/journey'
import { Session } from './support/session'
import { signIn } from './support/signIn'

const TRAINER = 'trainer@palvano.test'

interface Written {
  /** The typed search text. */
  search: string
  name: string
  /** What is typed into the fields of a set, in their order. */
  figures: number[]
  sets?: number
}

/** Some days contain an exercise twice, with different weights. */
const DAYS: Written[][] = [
  [
    { search: 'гакк', name: 'Гакк-приседания', figures: [6, 8, 80] },
    { search: 'болгарские', name: 'Болгарские приседания', figures: [9, 11, 24] },
    { search: 'гакк', name: 'Гакк-приседания', figures: [10, 15, 120] },
  ],
  [
    { search: 'болгарские', name: 'Болгарские приседания', figures: [5, 7, 32] },
    { search: 'гакк', name: 'Гакк-приседания', figures: [12, 20, 95] },
  ],
]

/**
 * For a count of 2 this gives "День 1" on weekday 1 and "День 2" on weekday 2. openDay relies on
 * these names.
 */
const describeDays = (count: number) =>
  Array.from({ length: count }, (_, index) => ({
    name: `День ${index + 1}`,
    dayOfWeek: index + 1,
    timesPerWeek: null,
  }))

/** Resolves to the program's id and the address of its editor. */
async function createProgram(trainer: Session, dayCount = DAYS.length): Promise<string[]> {
  const clientId = await findClient(trainer, { searchTerm: 'Гвоздева' })
  const drafts = await readBody<ListPage<{ id: string }>>(trainer.get('programs/list?status=draft'))
  // Deletes all listed drafts of the trainer, not just those of this client, so that the new
  // program is the one its page opens with.
  for (const { id } of drafts.items) await trainer.delete(`programs/${id}`)
  // The Swedish locale writes a date as year-month-day. The time zone is fixed, so the machine's
  // own zone can't move the start to another day.
  const startDate = new Date().toLocaleDateString('sv', { timeZone: 'Europe/Moscow' })
  const program = { clientId, name: 'Без пауз', splitId: 5, weeks: 4, startDate }
  const id = await readBody<string>(trainer.post('programs/from-scratch', program))
  // The days are added one after the other, which keeps them in the order of their numbers.
  for (const day of describeDays(dayCount)) await trainer.post(`programs/${id}/days`, day)
  return [id, `/clients/${clientId}/program`]
}

/**
 * Returns an id and an address like createProgram, so the tests can treat both kinds of plan
 * alike. A template needs no client, and takes its days in the same request.
 */
async function createTemplate(trainer: Session): Promise<string[]> {
  const modes = { splitId: 5, clientFeedbackModeId: 1, scheduleModeId: 1 }
  const template = { name: 'Без пауз', ...modes, days: describeDays(DAYS.length) }
  const id = await readBody<string>(trainer.post('templates', template))
  return [id, `/programs/${id}`]
}

/** Types without pauses, and adds up the time that people would need. */
class Typist {
  seconds = 0

  constructor(private readonly page: Page) {}

  async press(...keys: string[]): Promise<void> {
    for (const key of keys) await this.page.keyboard.press(key)
    // A combination such as Control+Enter is one entry in keys and counts as one press of 0.2
    // seconds.
    this.seconds += keys.length * 0.2
  }

  async type(text: string): Promise<void> {
    await this.page.keyboard.type(text)
    this.seconds += text.length * 0.2
  }

  /** Adds the time for looking at something new. */
  look(): void {
    this.seconds += 1.2
  }

  /**
   * Opens a day by its number, counted from 1, and leaves the focus on the button that write
   * starts from. It adds 1.6 seconds: 1.2 for looking and 0.4 for the presses.
   */
  async openDay(number: number): Promise<void> {
    await this.page.getByRole('button', { name: `${number} День` }).click()
    // Another day opens only after the typed values are stored.
    const day = this.page.getByRole('region', { name: `День ${number}` })
    await expect(day).toBeVisible({ timeout: 45_000 })
    await this.page.getByRole('button', { name: 'Силовое' }).focus()
    this.look()
    this.seconds += 0.4 // two presses
  }

  /**
   * Needs the focus on the "Силовое" button and brings it back there, so calls can follow each
   * other. For "гакк" as the first match, with 6, 8 and 80 in one set, it adds 5.2 seconds: 14
   * presses of 0.2 and two looks of 1.2.
   */
  async write({ search, name, figures, sets = 1 }: Written): Promise<void> {
    const picker = this.page.getByRole('dialog')
    await this.press('Enter')
    await expect(picker.getByRole('searchbox')).toBeFocused()
    await this.type(search)
    await this.press('ArrowDown')
    // A focused result shows that the list is there. Reading the names earlier could give an empty
    // list.
    await expect(picker.locator('[data-exercise]:focus')).toBeVisible()
    this.look()
    const names = await picker.locator('[data-exercise]').allInnerTexts()
    // The first result already has the focus, so position 2 takes two more presses. A name that
    // isn't found gives -1 and no press, and the check of the focus below then fails.
    const position = names.findIndex((text) => text.startsWith(name))
    for (let row = 0; row < position; row += 1) await this.press('ArrowDown')
    await expect(picker.getByRole('button', { name }).first()).toBeFocused()
    await this.press('Enter')
    // The fields are ready at once, so no time is added.
    for (const [index, figure] of figures.entries()) {
      if (index > 0) await this.press('Tab')
      await this.type(String(figure))
    }
    this.look()
    if (sets > 1) {
      // One Shift+Tab for each figure leads from the last field past the first one, to the control
      // where Enter adds a set. Three sets need two presses, because the first set is there from
      // the start.
      await this.press(...figures.map(() => 'Shift+Tab'))
      for (let set = 1; set < sets; set += 1) await this.press('Enter')
    }
    await this.press('Control+Enter')
    await expect(this.page.getByRole('button', { name: 'Силовое' })).toBeFocused()
  }
}

/**
 * Makes a line such as "Гакк-приседания 6 8 80 × 1" of each exercise. A missing weight becomes an
 * empty array, which flat removes, so no gap is left in the text.
 */
const readDays = ({ trainingDays }: ProgramPlan) =>
  trainingDays.map(({ exercises }) =>
    exercises.map(({ exerciseName, prescription: { sets, repsMin, repsMax, weight } }) =>
      [exerciseName, repsMin, repsMax, weight ?? [], `× ${sets}`].flat().join(' '),
    ),
  )
/**
 * Has to write the same lines as readDays, including the one set that is meant when sets is left
 * out.
 */
const describeWritten = (days: Written[][]) =>
  days.map((exercises) =>
    exercises.map(({ name, figures, sets = 1 }) => [name, ...figures, `× ${sets}`].join(' ')),
  )

for (const delayMs of [0, 150, 400, 3000]) {
  test(`a client gets all that was typed without a pause, with answers after ${delayMs} ms`, async ({
    page,
    request,
    isMobile,
  }) => {
    test.skip(isMobile, 'a phone has no keyboard')
    test.slow(delayMs > 1000, 'it waits for many answers')
    const trainer = await Session.start(request, TRAINER)
    const [id, address = ''] = await createProgram(trainer)
    await signIn(page, TRAINER)
    await page.goto(address)
    // The editor has to be ready before the delay is set, or its own loading would be slowed down
    // too.
    await page.getByRole('button', { name: 'Силовое' }).waitFor()
    await request.post('/_control/faults', { data: { path: '/api/*', delayMs } })
    const typist = new Typist(page)
    for (const [index, exercises] of DAYS.entries()) {
      await typist.openDay(index + 1)
      for (const exercise of exercises) await typist.write(exercise)
    }
    // Clicked right after the last exercise, whose answer may still be missing. The program is
    // read once afterwards, so activation has to come after the storing of what was typed.
    await page.getByRole('button', { name: 'Активировать' }).click()
    await expect(page.getByText('Программа активирована')).toBeVisible({ timeout: 45_000 })
    await request.delete('/_control/faults')
    const program = await readBody<AssignedProgram>(trainer.get(`programs/${id}`))
    expect(program.status).toBe('Active')
    expect(readDays(program)).toEqual(describeWritten(DAYS))
  })
}

test('equal exercises of a template keep what was typed for each', async ({
  page,
  request,
  isMobile,
}) => {
  test.skip(isMobile, 'a phone has no keyboard')
  const trainer = await Session.start(request, TRAINER)
  const [id, address = ''] = await createTemplate(trainer)
  await signIn(page, TRAINER)
  await page.goto(address)
  await page.getByRole('button', { name: 'Силовое' }).waitFor()
  await request.post('/_control/faults', { data: { path: '/api/*', delayMs: 400 } })
  const typist = new Typist(page)
  // The forms of a template are written without a weight, so the third figure is dropped: [6, 8,
  // 80] becomes [6, 8]. The two equal exercises of the first day still differ in their
  // repetitions.
  const withoutLoads = DAYS.map((exercises) =>
    exercises.map((exercise) => ({ ...exercise, figures: exercise.figures.slice(0, 2) })),
  )
  for (const [index, exercises] of withoutLoads.entries()) {
    await typist.openDay(index + 1)
    for (const exercise of exercises) await typist.write(exercise)
  }
  const read = async () => readDays(await readBody<ProgramPlan>(trainer.get(`templates/${id}`)))
  await expect.poll(read).toEqual(describeWritten(withoutLoads))
})

/** Shortens words to their beginnings: "жим шта". */
const shorten = (name: string): string =>
  name
    .toLowerCase()
    .split(' ')
    .slice(0, 2)
    .map((word) => word.slice(0, 3))
    .join(' ')

test.describe('four days with five exercises each', () => {
  // Without the search text, an exercise below takes at least 5.6 seconds and a day 1.6, which
  // makes 118.4 for all. A limit of 200 leaves about 20 presses per exercise for searching, and
  // 160 about 10.
  for (const [way, toSearch, limit] of [
    ['full names', (name: string) => name, 200],
    ['beginnings of words', shorten, 160],
  ] as const) {
    test(`are written in ${limit} seconds with ${way}`, async ({ page, request, isMobile }) => {
      test.skip(isMobile, 'a phone has no keyboard')
      const trainer = await Session.start(request, TRAINER)
      const [id, address = ''] = await createProgram(trainer, 4)
      const library = await readBody<ListPage<Exercise>>(
        trainer.get('exercises?exerciseTypeId=1&pageSize=50'),
      )
      // Needs at least 20 exercises in the library. Index 19 gets 9, 15 and 39; the number of
      // digits is the same for each index, so the figures cost the same time throughout.
      const exercises = library.items.slice(0, 20).map(({ name }, index) => ({
        search: toSearch(name),
        name,
        figures: [5 + (index % 5), 10 + (index % 7), 20 + index],
        sets: 3,
      }))
      await signIn(page, TRAINER)
      await page.goto(address)
      const typist = new Typist(page)
      const days = [0, 5, 10, 15].map((start) => exercises.slice(start, start + 5))
      for (const [index, written] of days.entries()) {
        await typist.openDay(index + 1)
        for (const exercise of written) await typist.write(exercise)
      }
      const read = async () => readDays(await readBody<ProgramPlan>(trainer.get(`programs/${id}`)))
      // Polled, because the last exercise may not be stored yet when the typing ends.
      await expect.poll(read).toEqual(describeWritten(days))
      expect(typist.seconds).toBeLessThan(limit)
    })
  }
})

test('an exercise with three sets takes nine taps on a phone', async ({
  page,
  request,
  isMobile,
}) => {
  test.skip(!isMobile, 'a desktop has a keyboard')
  const trainer = await Session.start(request, TRAINER)
  const [id, address = ''] = await createProgram(trainer)
  await signIn(page, TRAINER)
  await page.goto(address)
  await page.getByRole('button', { name: 'Силовое' }).waitFor()
  await request.post('/_control/faults', { data: { path: '/api/*', delayMs: 400 } })
  await page.getByRole('button', { name: 'Силовое' }).tap()
  await page.getByRole('searchbox').tap()
  await page.keyboard.type('гакк')
  await page.getByRole('dialog').getByRole('button', { name: 'Гакк-приседания' }).tap()
  // Three taps came before this, three follow in the fields, then two for more sets and one to
  // save, which makes nine. The typing itself isn't counted.
  for (const [target, figure] of [
    ['минимум повторений', '6'],
    ['максимум повторений', '8'],
    ['вес, кг', '80'],
  ]) {
    await page.getByLabel(`Подход 1, ${target}`).tap()
    await page.keyboard.type(figure ?? '')
  }
  await page.getByRole('button', { name: 'Добавить подход' }).tap()
  await page.getByRole('button', { name: 'Добавить подход' }).tap()
  await page.getByRole('button', { name: 'Сохранить', exact: true }).tap()
  const read = async () =>
    (await readBody<ProgramPlan>(trainer.get(`programs/${id}`))).trainingDays[0]?.exercises
  // The figures were typed into the first set alone, and are stored with a count of 3 sets.
  await expect
    .poll(read)
    .toMatchObject([{ prescription: { sets: 3, repsMin: 6, repsMax: 8, weight: 80 } }])
})

test('a refused exercise leaves the day, and opens with what was typed when it is picked again', async ({
  page,
  request,
  isMobile,
}) => {
  test.skip(isMobile, 'a phone has no keyboard')
  const trainer = await Session.start(request, TRAINER)
  const [id = '', address = ''] = await createProgram(trainer, 1)
  await signIn(page, TRAINER)
  await page.goto(address)
  await page.getByRole('button', { name: 'Силовое' }).focus()
  const path = `/api/v1.0/programs/${id}/days/*/exercises`
  // The refusal comes a second late and just once. The exercise is therefore on the page and the
  // focus back on its button before the error arrives, and the second attempt succeeds.
  const refusal = { method: 'POST', path, status: 500, delayMs: 1000, times: 1 }
  await request.post('/_control/faults', { data: refusal })
  const squats = { search: 'гакк', name: 'Гакк-приседания', figures: [6, 8, 80] }
  await new Typist(page).write(squats)
  // Clicked while the refusal is still pending. The activation must not go through without the
  // exercise, so the program is expected to stay a draft.
  await page.getByRole('button', { name: 'Активировать' }).click()
  await expect(page.getByText('Не удалось добавить упражнение')).toBeVisible()
  await expect(page.getByText('Нет упражнений в этом дне')).toBeVisible()
  await expect(page.getByText('Программа в черновике')).toBeVisible()

  await page.getByRole('button', { name: 'Силовое' }).click()
  await page.getByRole('dialog').getByRole('searchbox').fill(squats.search)
  await page.getByRole('dialog').getByRole('button', { name: squats.name }).click()
  // Nothing has been typed since the refusal, so the 80 can come only from the first attempt.
  await expect(page.getByLabel('Подход 1, вес, кг')).toHaveValue('80')
  await page.getByRole('button', { name: 'Активировать' }).click()
  await expect(page.getByText('Программа активирована')).toBeVisible()
  const program = await readBody<AssignedProgram>(trainer.get(`programs/${id}`))
  // One day with one exercise: the refused attempt must not have left a second one behind.
  expect(readDays(program)).toEqual(describeWritten([[squats]]))
})
