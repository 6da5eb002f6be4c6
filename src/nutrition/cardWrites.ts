import { createOnce } from '@/core/lostAnswers'
import { useWrite } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { CustomFoodInput, FoodItem } from '@/domain/food'

import { foodApi, foodDiaryApi, ownFoodsApi } from './foodDiaryApi'
import { useDiaryScope, useOwnDiaryScope } from './scope'

interface FoodToCreate {
  input: CustomFoodInput
  /** Scanning this barcode finds the new food. */
  barcode: string | null
}

const isMadeFrom = (food: FoodItem, { input, barcode }: FoodToCreate): boolean =>
  food.servingAmount === input.servingGrams &&
  (barcode === null || food.barcode === barcode) &&
  (
    ['name', 'brand', 'quantityUnit', 'calories', 'protein', 'fat', 'carbs', 'fiber'] as const
  ).every((name) => food[name] === input[name])

/** Resolves to the id of the new food. */
export function useCreateCustomFood() {
  const scope = useOwnDiaryScope()
  const create = createOnce<FoodToCreate, null, string>({
    toKey: (created) => JSON.stringify(created),
    remember: () => null, // an existing food with the same values is as good
    send: ({ input, barcode }) =>
      barcode === null
        ? ownFoodsApi(scope.value).createCustomFood(input)
        : foodApi.createBarcodeFood(barcode, input),
    async find(created) {
      const foods = await ownFoodsApi(scope.value).listCustomFoods()
      return foods.find((food) => isMadeFrom(food, created))?.id
    },
  })
  return useWrite({
    write: create,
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
  return async ({ id, barcode }: FoodItem, input: CustomFoodInput): Promise<string> => {
    if (scope.value.correction === 'ownerCopy') return createCopy({ input, barcode })
    await correct({ id, input })
    return id
  }
}
