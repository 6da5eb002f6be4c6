/*
 * Drives a food diary service over HTTP from the trainer's and the client's side, and checks what
 * each may write and what the other then sees. Most tests go through openDiary, which finds a
 * client by a search term and returns helpers bound to that client's diary path and the trainer's
 * session. State is written and read back through the service itself, with days counted in the
 * Moscow zone unless a test picks another. One test starts a service of its own, because it has to
 * restart it.
 */
import { expect } from '@playwright/test'

import type { CatalogItem } from '@/domain/food'
import type { DiarySummary, TargetHistoryEntry, WeekAdherence } from '@/domain/foodAdherence'
import type { DiaryDayAnswer } from '@/domain/foodDiary'
import type { TrainerNotificationPage } from '@/domain/notification'
import type { RedFlagEpisode } from '@/domain/redFlag'

import { findClient, readBody, statusOf } from './support/answers'
import { startService } from './support/ownService'
import { Session } from './support/session'
import { test } from './support/signedIn'

/**
 * The sv-SE locale prints YYYY-MM-DD, the form the diary paths take. Days are added as blocks of
 * 24 hours before the zone is applied: at 22:30 UTC on 1 May it is 01:30 on 2 May in Moscow, so 0
 * gives 2 May and -1 gives 1 May.
 */
const dateIn = (timeZone: string, daysAhead = 0): string =>
  new Date(Date.now() + daysAhead * 86_400_000).toLocaleDateString('sv-SE', { timeZone })

/**
 * Taken once when the module loads, so paths and expected dates agree within a run that does not
 * cross midnight in Moscow.
 */
const today = dateIn('Europe/Moscow')
const yesterday = dateIn('Europe/Moscow', -1)

/** The trainer's requests for a client's diary. */
async function openDiary(trainer: Session, searchTerm: string) {
  const clientId = await findClient(trainer, { searchTerm })
  const path = `food-diary/clients/${clientId}`
  const { secondVersion } = trainer
  return {
    clientId,
    path,
    readDay: (date = today) => readBody<DiaryDayAnswer>(secondVersion.get(`${path}/day/${date}`)),
    async findFood(q: string): Promise<CatalogItem> {
      const query = new URLSearchParams({ q, clientId, page: '1', pageSize: '20' })
      const answer = secondVersion.get(`food/search?${query}`)
      const { items } = await readBody<{ items: CatalogItem[] }>(answer)
      // The search may return several similar foods, so the Russian name has to equal the term
      // exactly. Throwing here stops the test before it logs a wrong food.
      const food = items.find(({ names }) => names.ru === q)
      if (!food) throw new Error(`${q} is not found`)
      return food
    },
    // Resolves to the status alone, and a caller that ignores it will not notice a refusal. The
    // default time is worked out anew at each call.
    log: (catalogItemId: string, amount: number, consumedAt = new Date().toISOString()) =>
      statusOf(
        secondVersion.post(`${path}/entries`, {
          catalogItemId,
          amount,
          amountUnit: 'g',
          mealTypeId: 2,
          consumedAt,
        }),
      ),
  }
}

test('new targets count from today on', async ({ signIn }) => {
  const trainer = await signIn('trainer')
  const { clientId, path, readDay } = await openDiary(trainer, 'Васильева')
  const plan = `nutrition-plans/${clientId}`
  // The 404 shows that the client starts without a plan, which the exact length of the target
  // history below depends on.
  expect(await statusOf(trainer.get(plan))).toBe(404)
  const rest = { calories: 2000, protein: 120, fat: 70, carbs: 220 }
  await readBody(trainer.post('nutrition-plans', { clientId, ...rest }))
  // The 75 g of extra carbs at 4 kcal each make up the 300 kcal between 2000 and 2300.
  const trainingDayMacros = { ...rest, calories: 2300, carbs: 295 }
  const macros = { ...rest, trainingDayMacros }
  // The same macros are sent twice on purpose: the repeat must not add another entry to the
  // history.
  for (let time = 0; time < 2; time++) await trainer.put(`${plan}/macros`, macros)

  const type = `${path}/day/${today}/type`
  await trainer.secondVersion.put(type, { dayType: 'training' })
  const manual = { dayType: 'training', dayTypeSource: 'manual', target: trainingDayMacros }
  expect(await readDay()).toMatchObject({ ...manual, restTarget: rest })
  await trainer.secondVersion.put(type, { dayType: 'rest' })
  expect(await readDay()).toMatchObject({ target: rest, trainingTarget: trainingDayMacros })
  // Removing the manual type hands the day back to whatever the service derives, so the test asks
  // just that the source is no longer manual.
  await trainer.secondVersion.delete(type)
  expect((await readDay()).dayTypeSource).not.toBe('manual')
  expect(await readDay(yesterday)).toMatchObject({ target: null })

  const history = await readBody<TargetHistoryEntry[]>(trainer.get(`${path}/target-history`))
  // On arrays toMatchObject also compares the length, so exactly two entries are expected, newest
  // first: the open one from the macros, and the plan as created, closed on the day it began.
  expect(history).toMatchObject([
    { calories: 2000, effectiveFrom: today, effectiveUntil: null },
    { calories: 2000, effectiveFrom: today, effectiveUntil: today, changeReason: null },
  ])
  const { days } = await readBody<WeekAdherence>(trainer.get(`${path}/week-adherence?days=7`))
  expect(days.map(({ date }) => date).slice(-2)).toEqual([yesterday, today])
  // Seven days end with today: six without a target, then one with it. A target applied backwards
  // would turn an earlier false into true.
  expect(days.map(({ targetCalories }) => targetCalories !== null)).toEqual([
    ...Array<boolean>(6).fill(false),
    true,
  ])
})

test('a corrected food changes for everybody, but not what was eaten', async ({ signIn }) => {
  const trainer = await signIn('trainer')
  const diary = await openDiary(trainer, 'Орлов')
  const { catalogItemId, macrosPer100 } = await diary.findFood('Хумус классический')
  // With 100 g the logged calories equal the value per 100 g, which lets the check below compare
  // them directly.
  expect(await diary.log(catalogItemId, 100)).toBe(201)
  const correction = {
    name: 'Хумус',
    brand: 'Огородник',
    macrosPer100: { ...macrosPer100, calories: 300 },
    quantityUnit: 'g',
    servingAmount: 40,
  }
  const path = `food/${catalogItemId}/corrections`
  expect(await statusOf(trainer.secondVersion.post(path, correction))).toBe(204)
  // The same correction is refused when a client sends it, so the 403 comes from the role and not
  // from the content.
  expect(await statusOf((await signIn('client')).secondVersion.post(path, correction))).toBe(403)

  await diary.log(catalogItemId, 100)
  const { entries } = await diary.readDay()
  const eaten = entries.filter((entry) => entry.catalogItemId === catalogItemId)
  // The first portion keeps the 236 kcal it was logged with, and the second, logged after the
  // correction, gets 300.
  expect(eaten.map(({ macros }) => macros.calories)).toEqual([236, 300])
  expect(eaten[0]?.createdByTrainerId).toBeTruthy()
  const { secondVersion } = await signIn('client2')
  const seen = await readBody<CatalogItem>(secondVersion.get(`my/food/${catalogItemId}`))
  expect(seen).toMatchObject({ names: { ru: 'Хумус' }, correctedOnUtc: expect.any(String) })
})

test("what a trainer writes down stands on the client's own day", async ({ signIn }) => {
  const diary = await openDiary(await signIn('trainer'), 'Владимир') // in the time zone of Vladivostok
  const { catalogItemId } = await diary.findFood('Гречка варёная')
  const there = dateIn('Asia/Vladivostok')
  // 00:30 at +10:00 is 14:30 UTC on the previous date, while 23:30 is 13:30 UTC on the same date.
  // Grouped by UTC or Moscow days the two entries would be split, so finding both on one day
  // proves that the client's zone is used.
  await diary.log(catalogItemId, 200, `${there}T00:30:00+10:00`)
  await diary.log(catalogItemId, 200, `${there}T23:30:00+10:00`)
  expect((await diary.readDay(there)).entries).toHaveLength(2)
})

test('one number a day loses nothing that was written before', async ({ signIn }) => {
  const trainer = await signIn('trainer')
  const { path, readDay } = await openDiary(trainer, 'Соколова')
  // Kept for the last line, which demands a deeply equal day after the mode has gone to simple and
  // back.
  const before = await readDay(yesterday)
  const { secondVersion } = trainer
  await secondVersion.put(`${path}/log-mode`, { logMode: 'simple' })
  const total = { calories: 1900, protein: null, fat: null, carbs: null }
  await secondVersion.put(`${path}/day/${today}/total`, total)
  expect(await readDay()).toMatchObject({ logMode: 'simple', dayTotal: total })
  const summary = await readBody<DiarySummary>(trainer.get(`${path}/summary`))
  // The total written above accounts for one day, so more than one means that days written in
  // detail still count in simple mode.
  expect(summary.last7DaysWithEntries).toBeGreaterThan(1)

  await secondVersion.delete(`${path}/day/${today}/total`)
  await secondVersion.put(`${path}/log-mode`, { logMode: 'detailed' })
  expect(await readDay(yesterday)).toEqual(before)
})

test('a client who writes again is off the list the next morning', async ({
  request,
  playwright,
}) => {
  const service = await startService()
  const context = await playwright.request.newContext()
  try {
    const start = () => Session.start(context, 'trainer@palvano.test', service.origin)
    let trainer = await start()
    const { catalogItemId } = await (await openDiary(trainer, 'Белов')).findFood('Яблоко')
    const isLapsed = async (): Promise<boolean | undefined> => {
      const path = 'dashboard/red-flag-episodes?flagType=lapsed_food_logging'
      const episodes = await readBody<RedFlagEpisode[]>(trainer.get(path))
      // Gives undefined when the client has no episode. The check for false after the restart
      // therefore needs the episode to be still listed, just no longer detected.
      return episodes.find(({ clientName }) => clientName === 'Артём Белов')?.isCurrentlyDetected
    }
    const client = await Session.start(request, 'artyom@palvano.test', service.origin)
    const consumedAt = new Date().toISOString()
    const apple = { catalogItemId, amount: 180, amountUnit: 'g', mealTypeId: 4, consumedAt }
    await readBody(client.secondVersion.post('my/food-diary/entries', apple))
    // Writing an entry does not clear the flag at once; it changes only after the restart below.
    expect(await isLapsed()).toBe(true)

    await service.restart('SIGTERM', 1)
    // The variable is reassigned because isLapsed reads it at each call and so uses the new
    // session.
    trainer = await start()
    expect(await isLapsed()).toBe(false)
    const news = await readBody<TrainerNotificationPage>(
      trainer.get('notifications?page=1&pageSize=50'),
    )
    const texts = news.items.map(({ title, body }) => `${title}. ${body}`)
    // The 180 g apple comes to 85 kcal, about 47 per 100 g, and −97 % means that roughly 3 % of
    // the target was eaten. The pattern uses the typographic minus, not a hyphen.
    expect(texts).toContainEqual(
      expect.stringMatching(/^Отклонение от плана питания\. Артём Белов: 85 ккал .*−97 %$/),
    )
  } finally {
    await context.dispose()
    await service.stop()
  }
})

test("the trainer hears of a client's first entry", async ({ signIn }) => {
  const client = await signIn('elena')
  const total = { calories: 1700, protein: null, fat: null, carbs: null }
  for (const date of [today, yesterday]) {
    await client.secondVersion.put(`my/food-diary/day/${date}/total`, total)
  }
  const trainer = await signIn('trainer')
  const { items } = await readBody<TrainerNotificationPage>(
    trainer.get('notifications?page=1&pageSize=5'),
  )
  // Two days were written but a single notification is expected, since the array length must match
  // too.
  expect(items.filter(({ notificationTypeId }) => notificationTypeId === 40)).toMatchObject([
    { body: 'Елена Васильева начинает вести дневник питания' },
  ])
})
