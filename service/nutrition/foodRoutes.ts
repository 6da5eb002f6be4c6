/*
 * Serves the food search, food cards, own foods, favourites, trainers' corrections and barcode
 * lookups. Handlers first turn the request into an `Eater`, whose ids decide which foods can be
 * found and who owns new ones. The routes are split between two routers, one for each API version,
 * so a path must be added to the right one. Both ways of creating an own food end in
 * `keepOwnFood`.
 */
import { randomUUID } from 'node:crypto'

import * as z from 'zod'

import { type BarcodeLookupResult, type CustomFoodInput, resolveFoodName } from '@/domain/food'

import { createRoutes, found, problem, readBody, readQuery, type ApiContext } from '../api/http'
import { paging, takePage } from '../api/paging'
import { signedInTrainer } from '../api/people'
import { withoutCard } from './catalogue/packaged'
import { queriedEater, signedInEater, trainingEater } from './eaters'
import {
  describeFood,
  favoriteId,
  favorites,
  findByBarcode,
  findFood,
  findFoodOfPractice,
  foods,
  keepFood,
  ownFoods,
  removeFood,
  type Eater,
  type FoodRow,
} from './foods'
import { correction, customFood } from './foodSchemas'
import { searchFoods } from './foodSearch'

/**
 * `stringbool` reads the text of the query, so "false" really means false; plain coercion would
 * turn any non-empty text into true.
 */
const search = z.strictObject({
  ...paging(20),
  q: z.string().default(''),
  favoritesOnly: z.stringbool().default(false),
})

export const firstVersion = createRoutes()
export const secondVersion = createRoutes()

function answerSearch(context: ApiContext, eater: Eater): Response {
  const { q, favoritesOnly, ...page } = readQuery(context, search)
  const isWanted = ({ id }: FoodRow): boolean =>
    !favoritesOnly || favorites.get(favoriteId(eater.ownerId, id)) !== undefined
  // Favourites are filtered before the page is cut, so `totalCount` covers all matches and not
  // just the page.
  const matches = searchFoods(eater, q).filter(isWanted)
  const items = takePage(matches, page).map(describeFood)
  return context.json({ items, totalCount: matches.length })
}

secondVersion.get('/my/food/search', (context) => answerSearch(context, signedInEater(context)))
secondVersion.get('/food/search', (context) => answerSearch(context, queriedEater(context)))

/** Own foods and favourites, for clients and trainers. */
for (const [path, ownEater] of [
  ['/my/food', signedInEater],
  ['/my-training/food', trainingEater],
] as const) {
  secondVersion.get(`${path}/custom`, (context) =>
    context.json(ownFoods(ownEater(context).ownerId).map(describeFood)),
  )

  secondVersion.get(`${path}/favorites`, (context) => {
    const eater = ownEater(context)
    // Rows are read in the order they were added, so reversing them puts the latest favourite
    // first.
    const own = favorites.filter(({ ownerId }) => ownerId === eater.ownerId).toReversed()
    return context.json(
      own.flatMap(({ foodId, favoritedOnUtc }) => {
        const food = findFood(eater, foodId)
        // A favourite may point to a food that was removed or is no longer visible; it is left out
        // of the answer.
        return food ? [{ food: describeFood(food), favoritedOnUtc }] : []
      }),
    )
  })

  secondVersion.post(`${path}/:foodId/favorite`, (context) => {
    const eater = ownEater(context)
    const foodId = found(findFood(eater, context.req.param('foodId')), 'Продукт').id
    const id = favoriteId(eater.ownerId, foodId)
    // Marking a food again keeps the first date, so repeating the request changes nothing.
    if (!favorites.get(id)) {
      const favoritedOnUtc = new Date().toISOString()
      favorites.put({ id, ownerId: eater.ownerId, foodId, favoritedOnUtc })
    }
    return context.body(null, 204)
  })

  secondVersion.delete(`${path}/:foodId/favorite`, (context) => {
    // The food isn't looked up first, so a favourite can be removed even after its food is gone.
    favorites.remove(favoriteId(ownEater(context).ownerId, context.req.param('foodId')))
    return context.body(null, 204)
  })

  secondVersion.delete(`${path}/custom/:foodId`, (context) => {
    const { ownerId } = ownEater(context)
    const food = foods.get(context.req.param('foodId'))
    // A food owned by someone else is answered like a missing one, so only the owner can delete
    // it.
    removeFood(found(food?.ownerId === ownerId ? food : undefined, 'Продукт').id)
    return context.body(null, 204)
  })

  firstVersion.post(`${path}/custom`, async (context) => {
    const eater = ownEater(context)
    return context.json(keepOwnFood(eater, await readBody(context, customFood), null), 201)
  })
}

// Registered after the fixed paths such as `/my/food/search` and `/my/food/custom`, which
// `:foodId` would match as well.
secondVersion.get('/my/food/:foodId', (context) => {
  const food = findFood(signedInEater(context), context.req.param('foodId'))
  return context.json(describeFood(found(food, 'Продукт')))
})

secondVersion.get('/food/:foodId', (context) => {
  const food = findFood(queriedEater(context), context.req.param('foodId'))
  return context.json(describeFood(found(food, 'Продукт')))
})

secondVersion.post('/food/:foodId/corrections', async (context) => {
  const trainer = signedInTrainer(context)
  const food = found(findFoodOfPractice(trainer.id, context.req.param('foodId')), 'Продукт')
  const { name, ...corrected } = await readBody(context, correction)
  // The row is changed in place, so its id and the favourites pointing to it stay valid. Diary
  // entries hold their own copies and keep the old values. The energy fields are reset because an
  // imported food may carry recomputed calories, which no longer describe the corrected ones.
  foods.update(food.id, {
    ...corrected,
    names: { ru: name, en: null, th: null },
    energyBasis: 'declared',
    declaredCalories: null,
    confidence: 'good',
    correctedOnUtc: new Date().toISOString(),
  })
  return context.body(null, 204)
})

firstVersion.get('/my/food/barcode/:code', (context) => {
  const code = context.req.param('code')
  const food = findByBarcode(signedInEater(context), code)
  // There are three outcomes: a known food gives its id and name, a code listed only in
  // `withoutCard` gives a name with a null id, and any other code is not found.
  const answer: BarcodeLookupResult = {
    foodId: food?.id ?? null,
    name: found(food ? resolveFoodName(food.names) : withoutCard[code], 'Продукт'),
    barcode: food?.barcode ?? code,
  }
  return context.json(answer)
})

function keepOwnFood(eater: Eater, input: CustomFoodInput, barcode: string | null): string {
  const { ownerId } = eater
  // Whatever remains after the named fields becomes the macros. A field added to `customFood` must
  // be taken out here, or it would be stored among them.
  const { name, brand, servingGrams: servingAmount, quantityUnit, ...macrosPer100 } = input
  // A repeated request updates the barcode's existing food instead of creating another one.
  const known = barcode === null ? undefined : findByBarcode(eater, barcode)
  // The id is reused only for the person's own food. If the barcode belongs to a shared food, a
  // separate own food is created and the shared one stays untouched.
  const id = known?.ownerId === ownerId ? known.id : randomUUID()
  const card = { id, brand, macrosPer100, servingAmount, quantityUnit }
  return keepFood(name, card, { ownerId, barcode }).id
}

firstVersion.post('/my/food/barcode/:code/community', async (context) => {
  const eater = signedInEater(context)
  const code = context.req.param('code')
  // Only the length and the digits are checked, not the check digit.
  if (!/^\d{8,14}$/.test(code)) throw problem(400, { detail: 'Штрих-код — от 8 до 14 цифр' })
  return context.json(keepOwnFood(eater, await readBody(context, customFood), code), 201)
})
