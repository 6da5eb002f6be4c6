/*
 * Checks through the API that trainers have a nutrition plan, a diary and favourites of their own.
 * readPlan and readDay fetch the state after each change, and the target of the day is compared
 * with the plan: rest values by default, training values once the day is set by hand or a workout
 * makes it a training day. Other people are then tried against the same entries.
 */
import { expect } from '@playwright/test'

import type { CatalogItem } from '@/domain/food'
import type { DiaryDayAnswer } from '@/domain/foodDiary'
import type { NutritionPlan } from '@/domain/nutrition'
import type { SelfTrainingProgram } from '@/domain/program'

import { findClient, readBody, statusOf } from './support/answers'
import type { Session } from './support/session'
import { test } from './support/signedIn'

/**
 * Writes the day as YYYY-MM-DD, the form used in the paths, and by Moscow time whatever the zone
 * of the machine.
 */
const today = new Date().toLocaleDateString('sv-SE', { timeZone: 'Europe/Moscow' })

const PLAN = 'my-training/nutrition'
const DIARY = 'my-training/food-diary'
const rest = { calories: 2000, protein: 120, fat: 70, carbs: 220 }
/**
 * Replaces two values of rest: 75 g more carbs at 4 kcal each give the 300 kcal that lie between
 * 2000 and 2300.
 */
const training = { ...rest, calories: 2300, carbs: 295 }

const readPlan = (trainer: Session) => readBody<NutritionPlan>(trainer.get(PLAN))
/**
 * The diary is read in the second version of the API, while the plan above uses the default one.
 */
const readDay = (trainer: Session) =>
  readBody<DiaryDayAnswer>(trainer.secondVersion.get(`${DIARY}/day/${today}`))

test('a trainer’s own plan measures their own days', async ({ signIn }) => {
  expect((await readPlan(await signIn('trainer'))).trainingDayMacros).not.toBeNull()

  const trainer = await signIn('trainer2')
  expect(await statusOf(trainer.get(PLAN))).toBe(404)
  // A day can be read without a plan; it has no target and counts as a rest day.
  expect(await readDay(trainer)).toMatchObject({ target: null, dayType: 'rest', entries: [] })
  await readBody(trainer.post(PLAN, rest))
  // A plan is created once. A second POST conflicts, and later changes go through PUT.
  expect(await statusOf(trainer.post(PLAN, rest))).toBe(409)
  expect(await readDay(trainer)).toMatchObject({ target: rest, trainingTarget: null })

  await trainer.put(`${PLAN}/macros`, { ...rest, trainingDayMacros: training })
  await trainer.put(`${PLAN}/water-intake`, { waterIntake: 2400 })
  // Setting the water intake must leave the macros from the request before it untouched.
  expect(await readPlan(trainer)).toMatchObject({ ...rest, waterIntake: 2400 })
  await trainer.secondVersion.put(`${DIARY}/day/${today}/type`, { dayType: 'training' })
  expect(await readDay(trainer)).toMatchObject({ target: training, dayTypeSource: 'manual' })
  await trainer.secondVersion.delete(`${DIARY}/day/${today}/type`)
  // Without the type set by hand the day is a rest day again, so the target drops from 2300 back
  // to 2000.
  expect((await readDay(trainer)).target).toEqual(rest)
})

test('a workout of their own makes it a training day', async ({ signIn }) => {
  const trainer = await signIn('trainer')
  const { id, trainingDays } = await readBody<SelfTrainingProgram>(trainer.get('my-training'))
  const [day] = trainingDays
  // Makes sure that no workout counts yet, or the check after recording one would prove nothing.
  expect((await readDay(trainer)).dayTypeSource).not.toBe('workout')
  await readBody(
    trainer.post('my-training/workout-results/complete-from-prescription', {
      programId: id,
      trainingDayId: day?.id,
      exerciseEntryId: day?.exercises[0]?.id,
      recordedDate: today,
      isDeload: false,
      deloadReasonId: null,
    }),
  )
  const { target, trainingTarget, dayTypeSource } = await readDay(trainer)
  expect(dayTypeSource).toBe('workout')
  expect(target).toEqual(trainingTarget)
})

test('what trainers eat and like is their own', async ({ signIn }) => {
  const trainer = await signIn('trainer2')
  const { secondVersion } = trainer
  const search = secondVersion.get('my/food/search?q=Банан&page=1&pageSize=20')
  const [food] = (await readBody<{ items: CatalogItem[] }>(search)).items
  const foodId = food?.catalogItemId ?? ''
  const entry = { catalogItemId: foodId, amount: 100, amountUnit: 'g', mealTypeId: 1 }
  const consumedAt = new Date().toISOString()
  const id = await readBody<string>(
    secondVersion.post(`${DIARY}/entries`, { ...entry, consumedAt }),
  )
  await secondVersion.patch(`${DIARY}/entries/${id}/meal-type`, { mealTypeId: 3 })
  const [eaten] = (await readDay(trainer)).entries
  // The entry began with meal type 1, so "Dinner" shows that the change to 3 arrived.
  // createdByTrainerId stays null because the trainer is the eater here.
  expect(eaten).toMatchObject({ mealType: 'Dinner', createdByTrainerId: null })

  await secondVersion.post(`my-training/food/${foodId}/favorite`)
  const listFavorites = (person: Session) =>
    readBody<unknown[]>(person.secondVersion.get('my-training/food/favorites'))
  expect(await listFavorites(trainer)).toHaveLength(1)

  const other = await signIn('trainer')
  expect(await listFavorites(other)).toEqual([])
  // To another trainer the entry looks as if it didn't exist, 404, whereas a client is turned away
  // from the diary and the plan with 403.
  expect(await statusOf(other.secondVersion.delete(`${DIARY}/entries/${id}`))).toBe(404)
  const client = await signIn('client2')
  expect(await statusOf(client.secondVersion.get(`${DIARY}/day/${today}`))).toBe(403)
  expect(await statusOf(client.get(PLAN))).toBe(403)
  const clientId = await findClient(trainer, {})
  // The route for entries of clients doesn't reach the trainer's own entry, even for the person
  // who made it.
  const ofClient = `food-diary/clients/${clientId}/entries/${id}/amount`
  expect(await statusOf(secondVersion.patch(ofClient, { amount: 50 }))).toBe(404)
  // Comes last on purpose: a 204 proves that the entry was still there after the refused attempts.
  expect(await statusOf(secondVersion.delete(`${DIARY}/entries/${id}`))).toBe(204)
})
