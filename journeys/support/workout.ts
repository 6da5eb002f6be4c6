/*
 * Drives today's workout in the page and reads back what the API holds for it. Exercises are found
 * by their headings, and `press` and `field` search only within the found article, so equal labels
 * in other exercises don't interfere. The open page's address supplies the ids and the date for
 * `readResults`.
 */
import type { Page } from '@playwright/test'

import type { WorkoutResult } from '@/domain/workout'

import { readBody } from './answers'
import { expect } from './journey'
import type { Session } from './session'
import { signIn } from './signIn'

export const CLIENT = 'client@palvano.test'

/** The exercises of the client's workout today, in order. Curls and triceps are a superset. */
export const BENCH = 'Жим штанги лёжа'
export const ROW = 'Тяга штанги в наклоне'
export const PRESS = 'Жим гантелей сидя'
export const CURLS = 'Подъём штанги на бицепс'
export const TRICEPS = 'Разгибание рук на блоке с канатом'
export const STRETCH = 'Растяжка груди в дверном проёме'

/**
 * A string name matches any heading that contains it, ignoring case, so no exercise's name may be
 * part of another's.
 */
export const exercise = (page: Page, name: string) =>
  page.getByRole('article').filter({ has: page.getByRole('heading', { name }) })

export const press = (page: Page, name: string, button: string): Promise<void> =>
  exercise(page, name).getByRole('button', { name: button, exact: true }).click()

export const field = (page: Page, name: string, label: string) =>
  exercise(page, name).getByLabel(label)

export async function startWorkout(page: Page): Promise<void> {
  await signIn(page, CLIENT)
  await beginToday(page)
}

/** Call this on the client's start page. */
export async function beginToday(page: Page): Promise<void> {
  await page.getByRole('button', { name: 'Начать тренировку' }).click()
  await expect(exercise(page, BENCH)).toBeVisible()
}

/** Reads the open workout's ids from the address. */
export function readIds(page: Page) {
  const { pathname, searchParams } = new URL(page.url())
  // The last two path segments count: `/x/p1/d2?date=2025-01-31` gives `p1`, `d2` and that date.
  // Without the parameter, `date` is null.
  const [programId = '', trainingDayId = ''] = pathname.split('/').slice(-2)
  return { programId, trainingDayId, date: searchParams.get('date') }
}

/** The stored results of the open workout. */
export async function readResults(page: Page, client: Session): Promise<WorkoutResult[]> {
  const { date, ...ids } = readIds(page)
  const path = `my/workout-results/day-results?${new URLSearchParams(ids)}`
  const results = await readBody<WorkoutResult[]>(client.get(path))
  // The request carries only the two ids, so results from other dates are dropped here.
  return results.filter(({ recordedDate }) => recordedDate === date)
}
