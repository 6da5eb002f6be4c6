/*
 * Checks food search, barcode lookup and the food diary through requests alone, without opening a
 * page. Each test signs in and works through that session: `findFood` turns a Russian name into a
 * catalogue item, `eat` logs it and returns the id of the entry, and `readDay` reads the day back
 * for the assertions. Steps within a test build on one another: ids come from earlier answers, and
 * the exact sums need a day that holds no other entries.
 */
import { expect } from '@playwright/test'

import type { BarcodeLookupResult, CatalogItem, CustomFoodInput } from '@/domain/food'
import type { DiaryDayAnswer } from '@/domain/foodDiary'

import { findClient, readBody, statusOf } from './support/answers'
import type { Session } from './support/session'
import { test } from './support/signedIn'

const inZone = (timeZone: string) => ({ 'X-Palvano-Time-Zone': timeZone })

/**
 * The Swedish locale is there for its format, YYYY-MM-DD, which the diary's paths use. Days ahead
 * are added as 24 hours each, which moves the date by exactly that many days in a zone without
 * clock changes, such as Moscow.
 */
const dateIn = (timeZone: string, daysAhead = 0): string =>
  new Date(Date.now() + daysAhead * 86_400_000).toLocaleDateString('sv-SE', { timeZone })

const today = dateIn('Europe/Moscow')
const tomorrow = dateIn('Europe/Moscow', 1)

async function search(person: Session, q: string): Promise<CatalogItem[]> {
  const query = new URLSearchParams({ q, page: '1', pageSize: '20', favoritesOnly: 'false' })
  const answer = person.secondVersion.get(`my/food/search?${query}`)
  return (await readBody<{ items: CatalogItem[] }>(answer)).items
}

const namesOf = (foods: CatalogItem[]) => foods.map(({ names }) => names.ru)

async function findFood(person: Session, name: string): Promise<CatalogItem> {
  // The search also returns loose matches, so the name is compared exactly. Throwing here puts the
  // food's name into the failure, instead of a later error about an undefined item.
  const food = (await search(person, name)).find(({ names }) => names.ru === name)
  if (!food) throw new Error(`${name} is not found`)
  return food
}

async function eat(
  person: Session,
  name: string,
  amount: number,
  entry: { mealTypeId?: number; consumedAt?: string } = {},
): Promise<string> {
  const { catalogItemId, quantityUnit: amountUnit } = await findFood(person, name)
  const consumedAt = new Date().toISOString()
  // `entry` is spread last, so its fields win over the defaults, meal type 1 and the present
  // moment. The unit comes from the catalogue item, so callers give a bare amount.
  const body = { catalogItemId, amount, amountUnit, mealTypeId: 1, consumedAt, ...entry }
  return readBody(person.secondVersion.post('my/food-diary/entries', body))
}

const readDay = (person: Session, date = today): Promise<DiaryDayAnswer> =>
  readBody(person.secondVersion.get(`my/food-diary/day/${date}`))

const cake: CustomFoodInput = {
  name: 'Торт на работе',
  brand: null,
  calories: 380,
  protein: 5,
  fat: 20,
  carbs: 45,
  fiber: null,
  servingGrams: 120,
  quantityUnit: 'g',
}

test('the search forgives how people type', async ({ signIn }) => {
  const client = await signIn('client')
  for (const [typed, expected] of [
    ['варен греч', 'Гречка варёная'],
    ['МОЛОКО 2.5', 'Молоко 2,5 %'],
    ['хуторок сосиски', 'Сосиски молочные'],
    ['рис, сухой', 'Рис белый сухой'],
    ['яйца', 'Яйцо куриное сырое'],
    ['курица', 'Куриная грудка варёная'],
  ] as const) {
    expect(namesOf(await search(client, typed)), typed).toContain(expected)
  }
  // Being in the list isn't enough here: the first result has to begin with the typed word.
  expect(namesOf(await search(client, 'яйцо'))[0]).toMatch(/^Яйцо/)
})

test('own food is found by its owner and their trainer only', async ({ signIn }) => {
  const client = await signIn('client')
  const id = await readBody<string>(client.post('my/food/custom', cake))
  expect(namesOf(await search(client, 'торт'))).toEqual([cake.name])
  expect(await search(await signIn('dmitry'), 'торт')).toEqual([])

  const trainer = await signIn('trainer')
  const clientId = await findClient(trainer, { searchTerm: 'Ковалёва' })
  const path = `food/${id}?clientId=${clientId}`
  expect(await statusOf(trainer.secondVersion.get(path))).toBe(200)
  expect(await statusOf((await signIn('trainer2')).secondVersion.get(path))).toBe(404)

  // Has to come before the deletion, because `eat` finds the food through the search. The diary
  // still shows the entry by name once the food is gone from the results.
  await eat(client, cake.name, 120)
  expect(await statusOf(client.secondVersion.delete(`my/food/custom/${id}`))).toBe(204)
  expect(await search(client, 'торт')).toEqual([])
  expect((await readDay(client)).entries.map(({ foodName }) => foodName)).toEqual([cake.name])
})

test('a barcode leads to its food, with or without leading zeros', async ({ signIn }) => {
  const client = await signIn('client')
  const find = (code: string): Promise<BarcodeLookupResult> =>
    readBody(client.get(`my/food/barcode/${code}`))
  const { catalogItemId, barcode } = await findFood(client, 'Гранола с мёдом')
  // The answer carries the barcode as the catalogue has it, without the added zero.
  expect(await find(`0${barcode}`)).toMatchObject({ foodId: catalogItemId, barcode })

  // A code can be known by name alone, with no food behind it: `foodId` is null then.
  expect(await find('2900000800007')).toMatchObject({ foodId: null, name: 'Пряник мятный' })

  const code = '0012345678905'
  expect(await statusOf(client.get(`my/food/barcode/${code}`))).toBe(404)
  const save = (calories: number): Promise<string> =>
    readBody(client.post(`my/food/barcode/${code}/community`, { ...cake, calories }))
  const id = await save(380)
  expect(await save(390)).toBe(id) // repeated after a lost answer: no duplicate
  // Saved with two leading zeros, looked up with one.
  expect(await find('012345678905')).toMatchObject({ foodId: id, name: cake.name })
  expect(await statusOf((await signIn('dmitry')).get(`my/food/barcode/${code}`))).toBe(404)
})

test('a day adds up what its entries say', async ({ signIn }) => {
  const client = await signIn('client')
  const path = 'my/food-diary/entries'
  const { secondVersion } = client
  const first = await eat(client, 'Рис белый варёный', 155)
  const second = await eat(client, 'Кефир 1 %', 250, { mealTypeId: 4 })
  expect((await readDay(client)).totals.calories).toBe(296.5) // 201.5 + 95

  await secondVersion.patch(`${path}/${first}/amount`, { amount: 77.5 })
  await secondVersion.patch(`${path}/${first}/meal-type`, { mealTypeId: 3 })
  const day = await readDay(client)
  // Halving the rice to 77.5 g halves its 201.5 kcal to 100.75; with the kefir's 95 that makes
  // 195.75.
  expect(day.totals).toEqual({ calories: 195.75, protein: 9.59, fat: 2.73, carbs: 31.86 })
  expect(day.entries[0]).toMatchObject({ amount: 77.5, mealType: 'Dinner' })

  const { catalogItemId } = await findFood(client, 'Рис бурый варёный')
  await secondVersion.patch(`${path}/${first}/food`, { catalogItemId })
  await secondVersion.delete(`${path}/${second}`)
  expect(await statusOf(secondVersion.delete(`${path}/${second}`))).toBe(404)
  const { entries } = await readDay(client)
  // Changing the food keeps the amount: 77.5 g at 123 kcal per 100 g is 95.325, given as 95.33.
  expect(entries).toMatchObject([{ foodName: 'Рис бурый варёный', macros: { calories: 95.33 } }])

  // A total entered for the day takes the place of the sum but leaves the entries alone, so
  // deleting it brings 95.33 back.
  const total = { calories: 1800, protein: 120, fat: null, carbs: null }
  await secondVersion.put(`my/food-diary/day/${today}/total`, total)
  expect(await readDay(client)).toMatchObject({
    intakeSource: 'total',
    totals: { calories: 1800 },
    entries: [{ amount: 77.5 }],
  })
  await secondVersion.delete(`my/food-diary/day/${today}/total`)
  expect((await readDay(client)).totals.calories).toBe(95.33)
})

test('food stays on the day on which it was eaten, and counts from that day on', async ({
  signIn,
}) => {
  const client = await signIn('client')
  const { catalogItemId } = await findFood(client, 'Хурма')
  const log = (consumedAt: string, timeZone: string) => {
    const body = { catalogItemId, amount: 160, amountUnit: 'g', mealTypeId: 3, consumedAt }
    return client.secondVersion.post('my/food-diary/entries', body, inZone(timeZone))
  }
  const evening = `${today}T20:30:00+03:00`
  await readBody(log(evening, 'Europe/Moscow'))
  // The same instant is 17:30 UTC, which at UTC+10 falls on the next date. The header decides the
  // day, not the offset in `consumedAt`.
  await readBody(log(evening, 'Asia/Vladivostok')) // 3:30 in the diary's time zone
  expect((await readDay(client)).entries).toHaveLength(1)
  expect((await readDay(client, tomorrow)).entries).toHaveLength(1)
  const inTwoWeeks = `${dateIn('Europe/Moscow', 14)}T12:00:00+03:00`
  expect(await statusOf(log(inTwoWeeks, 'Europe/Moscow'))).toBe(400)

  type Use = { food: CatalogItem; usageCount: number }
  const used = client.secondVersion.get('my/food-diary/top-used?limit=100')
  const uses = await readBody<Use[]>(used)
  // Two entries were accepted, but the one dated tomorrow doesn't count yet.
  expect(uses.find(({ food }) => food.names.ru === 'Хурма')?.usageCount).toBe(1)
})
