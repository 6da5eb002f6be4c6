/*
 * Checks that exercises added to one plan from two windows keep their own repetitions, even when
 * answers get lost or lines are slow. A plan is created through the service, opened in both
 * windows before anything is added, and then filled from each of them. The result is read from the
 * service and not from the pages, as a page could show figures that were never stored. `Plan`
 * carries both addresses, so that templates and programs go through the same steps.
 */
import type { APIRequestContext, Page } from '@playwright/test'

import type { ProgramPlan } from '@/domain/program'

import { findClient, readBody } from './support/answers'
import { expect } from './support/journey'
import type { Session } from './support/session'
import { test } from './support/signedIn'
import { signIn } from './support/signIn'

const TRAINER = 'trainer@palvano.test'
const SQUATS = 'Болгарские приседания'
const HACK = 'Гакк-приседания'
const DAY = { name: 'Ноги', dayOfWeek: 1, timesPerWeek: null }

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })

/**
 * Adds the exercise with the training day already open, takes the first match in the picker and
 * fills in its first set. The final button is looked for across the page's articles, so just one
 * of them may be in editing when this runs.
 */
async function addExercise(page: Page, name: string, repetitions: [string, string]): Promise<void> {
  await button(page, 'Силовое').click()
  const picker = page.getByRole('dialog')
  await picker.getByRole('searchbox').fill(name)
  await picker.getByRole('button', { name }).first().click()
  const [fewest, most] = repetitions
  await page.getByLabel('Подход 1, минимум повторений').fill(fewest)
  await page.getByLabel('Подход 1, максимум повторений').fill(most)
  await page.getByRole('article').getByRole('button', { name: 'Сохранить', exact: true }).click()
}

interface Plan {
  /** The path of the plan in the service. */
  path: string
  /** The address of its editor. */
  address: string
}

async function createTemplate(trainer: Session): Promise<Plan> {
  const settings = { name: 'Весна', splitId: 5, clientFeedbackModeId: 1, scheduleModeId: 1 }
  const id = await readBody<string>(trainer.post('templates', { ...settings, days: [DAY] }))
  return { path: `templates/${id}`, address: `/programs/${id}` }
}

async function createProgram(trainer: Session): Promise<Plan> {
  const clientId = await findClient(trainer, { searchTerm: 'Дорохов' })
  const program = { clientId, name: 'Весна', splitId: 5, weeks: 4, startDate: '2030-06-01' }
  const id = await readBody<string>(trainer.post('programs/from-scratch', program))
  // A program made from scratch gets its day in a separate request, while a template takes its
  // days along when it is created.
  await trainer.post(`programs/${id}/days`, DAY)
  return { path: `programs/${id}`, address: `/clients/${clientId}/program` }
}

/** Opens the plan here and in another window, which it returns. */
async function openTwice(page: Page, { address }: Plan): Promise<Page> {
  await signIn(page, TRAINER)
  const other = await page.context().newPage()
  for (const window of [page, other]) {
    await window.goto(address)
    await expect(button(window, 'Силовое')).toBeVisible()
  }
  return other
}

/**
 * Drops the answer to a single request that adds an exercise to this plan. The caller still has to
 * end up with one entry, so a repeated request must not add a second.
 */
const loseAnswer = (request: APIRequestContext, { path }: Plan) =>
  request.post('/_control/faults', {
    data: { method: 'POST', path: `/api/v1.0/${path}/days/*/exercises`, drop: 'after', times: 1 },
  })

for (const [plan, create, second, isLost] of [
  ['a template', createTemplate, HACK, false],
  ['a template whose answers get lost', createTemplate, HACK, true],
  ['a program that gets the same exercise twice', createProgram, SQUATS, false],
] as const) {
  test(`two windows show ${plan}: each exercise keeps its own figures`, async ({
    page,
    request,
    signIn: startSession,
  }) => {
    const trainer = await startSession('trainer')
    const created = await create(trainer)
    const other = await openTwice(page, created)
    // Reduces the first day to name, fewest and most repetitions, for example ["Гакк-приседания",
    // 12, 15]. A missing or doubled exercise changes the list as much as a wrong figure does.
    const read = async () => {
      const { trainingDays } = await readBody<ProgramPlan>(trainer.get(created.path))
      return trainingDays[0]?.exercises.map(({ exerciseName, prescription }) => [
        exerciseName,
        prescription.repsMin,
        prescription.repsMax,
      ])
    }

    if (isLost) await loseAnswer(request, created)
    await addExercise(page, SQUATS, ['3', '5'])
    await expect.poll(read).toEqual([[SQUATS, 3, 5]])
    // The first fault was good for one request, so the second window needs its own.
    if (isLost) await loseAnswer(request, created)
    await addExercise(other, second, ['12', '15'])
    await expect.poll(read).toEqual([
      [SQUATS, 3, 5],
      [second, 12, 15],
    ])
  })
}

test('two devices add the same exercise at once on slow lines: each keeps its figures', async ({
  page,
  request,
  signIn: startSession,
}) => {
  const trainer = await startSession('trainer')
  const created = await createProgram(trainer)
  const other = await openTwice(page, created)
  // The delay is set after both editors have opened, so it slows the adding and not the
  // preparation.
  await request.post('/_control/faults', { data: { path: '/api/*', delayMs: 2000 } })
  // These arrive only after the first device has seen that its own figures are stored.
  await other.route('**/prescription', async (route) => {
    await new Promise((resolve) => setTimeout(resolve, 7000))
    await route.continue()
  })
  await Promise.all([
    addExercise(page, SQUATS, ['3', '5']),
    addExercise(other, SQUATS, ['12', '15']),
  ])
  const readFigures = async () => {
    const { trainingDays } = await readBody<ProgramPlan>(trainer.get(created.path))
    // `sort()` without a comparison function orders numbers as text, so 12 comes before 3. This is
    // why [12, 3] is expected; the order in which the two devices finished does not matter.
    return trainingDays[0]?.exercises.map(({ prescription }) => prescription.repsMin).sort()
  }
  // The wait has to outlast the seven seconds of the held request and two more for each delayed
  // one.
  await expect.poll(readFigures, { timeout: 40_000 }).toEqual([12, 3])
})
