import { useQueryClient } from '@tanstack/vue-query'

import { createOnce, isGone } from '@/core/lostAnswers'
import { useWrite } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { CustomFoodInput, FoodItem } from '@/domain/food'

import { foodApi, foodDiaryApi, ownFoodsApi } from './foodDiaryApi'
import { forgetFood } from './forgetFood'
import { useDiaryScope, useOwnDiaryScope } from './scope'

interface FoodToCreate {
  input: CustomFoodInput
  /** Scanning this barcode finds the new food. */
  barcode: string | null
  /** The food of which a copy is made, unless an own food has the values already. */
  original?: FoodItem
}

/** What neither the original says nor the person has typed may be anything. */
function isMadeFrom(food: FoodItem, { input, barcode, original }: FoodToCreate): boolean {
  const { servingGrams, fiber } = input
  const isOpen = (typed: number | null, former?: number | null) => typed === null && former === null
  return (
    (barcode === null || food.barcode === barcode) &&
    (food.servingAmount === servingGrams || isOpen(servingGrams, original?.servingAmount)) &&
    (food.fiber === fiber || isOpen(fiber, original?.fiber)) &&
    (['name', 'brand', 'quantityUnit', 'calories', 'protein', 'fat', 'carbs'] as const).every(
      (name) => food[name] === input[name],
    )
  )
}

/** Resolves to the id of the new food. */
export function useCreateCustomFood() {
  const scope = useOwnDiaryScope()
  async function find(created: FoodToCreate): Promise<string | undefined> {
    const foods = await ownFoodsApi(scope.value).listCustomFoods()
    return foods.find((food) => isMadeFrom(food, created))?.id
  }
  const create = createOnce<FoodToCreate, null, string>({
    toKey: (created) => JSON.stringify(created),
    remember: () => null, // an existing food with the same values is as good
    send: ({ input, barcode }) =>
      barcode === null
        ? ownFoodsApi(scope.value).createCustomFood(input)
        : foodApi.createBarcodeFood(barcode, input),
    find,
  })
  return useWrite({
    write: async (created: FoodToCreate) =>
      (created.original && (await find(created))) ?? create(created),
    ifLost: 'looksItself',
    listStale: ({ barcode }) => [
      [...queryKeys.food.all(), 'search'],
      scope.value.keys.custom(),
      ...(barcode === null ? [] : [queryKeys.food.barcode.byCode(barcode)]),
    ],
  })
}

/** Resolves to the id of the food with the corrected values, which may be a copy. */
export function useCorrectFood() {
  const scope = useDiaryScope()
  const { mutateAsync: createCopy } = useCreateCustomFood()
  const { mutateAsync: correct } = useWrite({
    write: ({ id, input }: { id: string; input: CustomFoodInput }) =>
      foodApi.correctFood(id, input),
    wasDone: async ({ id, input }) =>
      isMadeFrom(await foodDiaryApi(scope.value).getFood(id), { input, barcode: null }),
    listStale: () => [['food'], ['food-diary']],
  })
  return async (original: FoodItem, input: CustomFoodInput): Promise<string> => {
    const { id, barcode } = original
    if (scope.value.correction === 'ownerCopy') return createCopy({ input, barcode, original })
    await correct({ id, input })
    return id
  }
}

interface Succession {
  formerId: string
  copyId: string
}

/** The copy takes the star of the food from which it was made. An own food then makes room for it. */
export function useReplaceFood() {
  const queryClient = useQueryClient()
  const scope = useOwnDiaryScope()
  return useWrite({
    async write({ formerId, copyId }: Succession) {
      const api = ownFoodsApi(scope.value)
      const [favorites, own] = await Promise.all([api.listFavoriteFoods(), api.listCustomFoods()])
      if (!isGone(formerId, favorites)) {
        await api.addFavoriteFood(copyId)
        await api.removeFavoriteFood(formerId)
      }
      if (isGone(formerId, own)) return
      await api.deleteCustomFood(formerId)
      forgetFood(queryClient, scope.value, formerId)
    },
    ifLost: 'sendAgain',
    listStale: () => [['food']],
  })
}
