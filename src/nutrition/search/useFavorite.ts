/*
 * Merges the cached list of favourites with the write in flight into one yes or no for a single
 * food. A toggle asks for the opposite of what is shown; `mark` waits for the service, then edits
 * the cached list and shows a toast. A failed request does neither, so the list decides again.
 */
import { useQueryClient } from '@tanstack/vue-query'
import { computed } from 'vue'

import { changeAnswer, useWrite } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { FavoriteFood, FoodItem } from '@/domain/food'
import { toast } from '@/ui/toast'

import { useFavoriteFoods } from '../diaryQueries'
import { foodDiaryApi } from '../foodDiaryApi'
import { useDiaryScope } from '../scope'

/** Whether a food is marked, as somebody wants it while the service has not answered. */
export function useFavorite(food: () => FoodItem) {
  const queryClient = useQueryClient()
  const scope = useDiaryScope()
  const { data: favorites } = useFavoriteFoods()
  const isListed = computed(() => favorites.value?.some(({ id }) => id === food().id) ?? false)

  async function mark(isWanted: boolean): Promise<void> {
    // Read before the await: the getter may return another food by the time the service answers,
    // and the list must change for the one that was sent.
    const marked = food()
    const { keys } = scope.value
    const { addFavoriteFood, removeFavoriteFood } = foodDiaryApi(scope.value)
    await (isWanted ? addFavoriteFood : removeFavoriteFood)(marked.id)
    changeAnswer<FavoriteFood[]>(queryClient, keys.favorites(), (listed) => {
      const others = listed.filter(({ id }) => id !== marked.id)
      const favoritedOnUtc = new Date().toISOString()
      return isWanted ? [{ ...marked, favoritedOnUtc }, ...others] : others
    })
    toast.success(isWanted ? 'Добавлено в избранное' : 'Удалено из избранного')
  }
  const { mutate, variables, isPending } = useWrite(mark, () => [
    scope.value.keys.favorites(),
    [...queryKeys.food.all(), 'search'],
  ])

  // While a write runs, `variables` holds the wish given to `mutate`, so a listed food that is
  // being removed already reads false.
  const isFavorite = computed(() => (isPending.value ? variables.value : isListed.value))
  return {
    isFavorite,
    isChanging: isPending,
    toggle: () => isPending.value || mutate(!isFavorite.value),
  }
}
