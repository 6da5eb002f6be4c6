/*
 * Answers for a whole list of foods whether each is a favourite, and lets several be changed at
 * the same time. Wishes still being saved sit in a map by food id and take precedence over the
 * cached list. `toggle` records the wish, waits for the write to settle and then drops it, which
 * hands the decision back to the list.
 */
import { useQueryClient } from '@tanstack/vue-query'
import { computed, shallowReactive } from 'vue'

import { isGone } from '@/core/lostAnswers'
import { changeAnswer, useWrite } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { FavoriteFood, FoodItem } from '@/domain/food'
import { toast } from '@/ui/toast'

import { useFavoriteFoods } from '../diaryQueries'
import { ownFoodsApi } from '../foodDiaryApi'
import { useOwnDiaryScope } from '../scope'

/** Says and changes which foods are favourites. Changes that are still being saved count already. */
export function useFavorites() {
  const queryClient = useQueryClient()
  const scope = useOwnDiaryScope()
  const { data: favorites } = useFavoriteFoods()
  const listedIds = computed(() => new Set(favorites.value?.map(({ id }) => id)))
  const changes = shallowReactive(new Map<string, boolean>())

  function show([food, isWanted]: [FoodItem, boolean]): void {
    // Removing the id before adding the food in front keeps it from being listed twice.
    changeAnswer<FavoriteFood[]>(queryClient, scope.value.keys.favorites(), (listed) => {
      const others = listed.filter(({ id }) => id !== food.id)
      const favoritedOnUtc = new Date().toISOString()
      return isWanted ? [{ ...food, favoritedOnUtc }, ...others] : others
    })
    toast.success(isWanted ? 'Добавлено в избранное' : 'Удалено из избранного')
  }
  const { mutateAsync } = useWrite({
    write([{ id }, isWanted]: [FoodItem, boolean]) {
      const { addFavoriteFood, removeFavoriteFood } = ownFoodsApi(scope.value)
      return isWanted ? addFavoriteFood(id) : removeFavoriteFood(id)
    },
    // The write counts as done when the fresh list agrees with the wish: wanted and not gone, or
    // unwanted and gone.
    wasDone: async ([{ id }, isWanted]) =>
      isGone(id, await ownFoodsApi(scope.value).listFavoriteFoods()) !== isWanted,
    whenDone: show,
    listStale: () => [scope.value.keys.favorites(), [...queryKeys.food.all(), 'search']],
  })

  // `??` and not `||`: a recorded false means the food is being removed, and must not fall through
  // to the list that still has it.
  const isFavorite = ({ id }: FoodItem): boolean => changes.get(id) ?? listedIds.value.has(id)
  const isChanging = ({ id }: FoodItem): boolean => changes.has(id)

  async function toggle(food: FoodItem): Promise<void> {
    if (isChanging(food)) return
    const isWanted = !isFavorite(food)
    changes.set(food.id, isWanted)
    // Swallowing the rejection lets the next line run after a failure too; otherwise the food
    // would stay blocked as changing.
    await mutateAsync([food, isWanted]).catch(() => undefined) // the mutation shows a toast
    changes.delete(food.id)
  }
  return { isFavorite, isChanging, toggle }
}
