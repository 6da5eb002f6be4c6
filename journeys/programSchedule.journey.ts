/*
 * Checks that a plan keeps both of its schedules, the weekdays and the times per week, when the
 * trainer switches between the two modes. The shared tests run once for a template and once for a
 * client's program; each entry of PLANS prepares one and says where to read it and where to edit
 * it. The page does the switching, while the state is read through the API, and some of it is also
 * written there. A last test refuses the switch of a template and expects the page to return to
 * weekdays.
 */
import type { Page, Request } from '@playwright/test'

import type { ProgramPlan, ProgramSummary } from '@/domain/program'

import { findClient, readBody } from './support/answers'
import { expect, test } from './support/journey'
import { Session } from './support/session'
import { signIn } from './support/signIn'

const TRAINER = 'trainer@palvano.test'

/** The API path of a plan, and the address of its editor. */
const PLANS = {
  template: async (trainer: Session) => {
    // The weekdays are distinct and out of order, so a schedule that comes back sorted or numbered
    // afresh would differ from [6, 0, 2, 3].
    const days = [6, 0, 2, 3].map((dayOfWeek) => ({ name: 'День', dayOfWeek, timesPerWeek: null }))
    const settings = { name: 'Весна', splitId: 5, clientFeedbackModeId: 2, scheduleModeId: 1 }
    const id = await readBody<string>(trainer.post('templates', { ...settings, days }))
    return { path: `templates/${id}`, page: `/programs/${id}` }
  },
  'program of a client': async (trainer: Session) => {
    const clientId = await findClient(trainer, { searchTerm: 'Ковалёва' })
    const programs = await readBody<ProgramSummary[]>(trainer.get(`programs?clientId=${clientId}`))
    // The client's page is expected to show the active program, so its id is the one to read from.
    const active = programs.find(({ status }) => status === 'Active')
    return { path: `programs/${active?.id}`, page: `/clients/${clientId}/program` }
  },
}

/**
 * Each call sends a new request. That lets expect.poll see the days change while the page is still
 * saving them.
 */
function readersOf(trainer: Session, path: string) {
  const readDays = async () => (await readBody<ProgramPlan>(trainer.get(path))).trainingDays
  return {
    readDays,
    readWeekdays: async () => (await readDays()).map(({ dayOfWeek }) => dayOfWeek),
    readTimes: async () => (await readDays()).map(({ timesPerWeek }) => timesPerWeek),
  }
}

async function choose(page: Page, mode: string): Promise<void> {
  await page
    .getByRole('combobox', { name: /расписани/i })
    .first()
    .click()
  await page.getByRole('option', { name: mode }).click()
}

for (const [kind, prepare] of Object.entries(PLANS)) {
  test(`a look at the other way to schedule leaves both as they were, in a ${kind}`, async ({
    page,
    request,
  }) => {
    const trainer = await Session.start(request, TRAINER)
    const plan = await prepare(trainer)
    const { readDays, readWeekdays, readTimes } = readersOf(trainer, plan.path)
    const [first] = await readDays()
    const weekdays = await readWeekdays()
    // A day that has never had a frequency gets one time per week at the first switch, so four
    // days give [1, 1, 1, 1].
    const once = weekdays.map(() => 1)
    await signIn(page, TRAINER)
    await page.goto(plan.page)
    await choose(page, 'По частоте')
    await expect.poll(readTimes).toEqual(once)
    const schedule = { name: first?.name, dayOfWeek: null, timesPerWeek: 2 }
    // Written past the page, straight to the API, so the open page doesn't know of it until the
    // reload. One day with 2 among days with 1 tells restored times from the default.
    await trainer.put(`${plan.path}/days/${first?.id}`, schedule)
    await page.reload()
    await choose(page, 'По дням недели')
    await expect.poll(readWeekdays).toEqual(weekdays)
    await choose(page, 'По частоте')
    await expect.poll(readTimes).toEqual([2, ...once.slice(1)])
  })

  test(`a change of mind while times are still being restored leaves both, in a ${kind}`, async ({
    page,
    request,
  }) => {
    const trainer = await Session.start(request, TRAINER)
    const plan = await prepare(trainer)
    const { readDays, readWeekdays, readTimes } = readersOf(trainer, plan.path)
    const weekdays = await readWeekdays()
    await signIn(page, TRAINER)
    await page.goto(plan.page)
    await choose(page, 'По частоте')
    await expect.poll(readTimes).toEqual(weekdays.map(() => 1))
    // Here each day gets 2, so the number of days with 2 shows below how far the restoring has
    // come.
    for (const { id, name } of await readDays()) {
      await trainer.put(`${plan.path}/days/${id}`, { name, dayOfWeek: null, timesPerWeek: 2 })
    }
    await page.reload()
    await choose(page, 'По дням недели')
    await expect.poll(readWeekdays).toEqual(weekdays)

    const slow = { method: 'PUT', path: '/api/*/days/*', delayMs: 1500 }
    await request.post('/_control/faults', { data: slow })
    await choose(page, 'По частоте')
    // Waits for the moment when exactly one day has its 2 back. The delay of 1.5 seconds for each
    // PUT of a day leaves time to change the mode in between.
    await expect
      .poll(async () => (await readTimes()).filter((times) => times === 2))
      .toHaveLength(1)
    await choose(page, 'По дням недели')
    await expect.poll(readWeekdays).toEqual(weekdays)
    const isOfDay = (sent: Request): boolean => sent.url().includes('/days/')
    // Watches for 3 seconds, twice the delay, for a late request that would write a time over a
    // weekday. The timeout rejects, and the catch turns that into null, which here means that none
    // was sent.
    const another = page.waitForRequest(isOfDay, { timeout: 2 * slow.delayMs }).catch(() => null)
    expect(await another).toBeNull()
    expect(await readWeekdays()).toEqual(weekdays)
    await request.delete('/_control/faults')
    await choose(page, 'По частоте')
    // The interrupted switch must not have replaced the times that it hadn't reached yet with 1.
    await expect.poll(readTimes).toEqual(weekdays.map(() => 2))
  })
}

test('a template’s schedule that can’t be saved goes back to that of its days', async ({
  page,
  request,
}) => {
  const plan = await PLANS.template(await Session.start(request, TRAINER))
  await signIn(page, TRAINER)
  await page.goto(plan.page)
  // Just one PUT of the template itself is refused, so the change of a weekday afterwards can
  // succeed.
  const refusal = { method: 'PUT', path: `/api/*/${plan.path}`, status: 500, times: 1 }
  await request.post('/_control/faults', { data: refusal })
  await choose(page, 'По частоте')
  await expect(page.getByText('Не удалось изменить расписание')).toBeVisible()
  // The weekday fields are there again after the refusal, and can be used, not merely seen.
  const days = page.getByRole('combobox', { name: 'День недели тренировки' })
  await days.first().click()
  await page.getByRole('option', { name: 'Пятница' }).click()
  await expect(days.first()).toHaveText('Пятница')
})
