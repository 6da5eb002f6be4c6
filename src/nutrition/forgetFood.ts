/*
 * Takes a deleted food out of the cached answers without sending a request itself. Lists and
 * search pages stay cached and lose only that food, while a barcode look-up that found it is
 * removed as a whole, having nothing else to keep.
 */
import type { QueryClient } from '@tanstack/vue-query'

import { changeAnswer } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { BarcodeLookupResult, FoodItem, FoodSearchPage } from '@/domain/food'

import { TOP_USED_LIMIT } from './diaryQueries'
import type { OwnDiaryScope } from './scope'

/** Nobody shall choose a deleted food from the cached lists, which are read again only when they are shown. */
export function forgetFood(
  queryClient: QueryClient,
  { keys }: OwnDiaryScope,
  removedId: string,
): void {
  const dropIt = (foods: FoodItem[]): FoodItem[] => foods.filter(({ id }) => id !== removedId)
  // The limit is part of the key, so a list cached with another limit would not be reached.
  for (const list of [keys.custom(), keys.favorites(), keys.topUsed(TOP_USED_LIMIT)]) {
    changeAnswer(queryClient, list, dropIt)
  }
  const searches = { queryKey: [...queryKeys.food.all(), 'search'] }
  for (const [queryKey] of queryClient.getQueriesData(searches)) {
    changeAnswer<FoodSearchPage>(queryClient, queryKey, (page) => ({
      ...page,
      items: dropIt(page.items),
    }))
  }
  const lookUps = queryClient.getQueriesData<BarcodeLookupResult | null>({
    queryKey: queryKeys.food.barcode.all(),
  })
  for (const [queryKey, found] of lookUps) {
    // An answer can be null for an unknown barcode, or undefined before it has come; neither
    // matches the id.
    if (found?.foodId === removedId) queryClient.removeQueries({ queryKey })
  }
}
