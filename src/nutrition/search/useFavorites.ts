import { useQueryClient } from '@tanstack/vue-query'
import { computed, shallowReactive } from 'vue'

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

  async function mark([food, isWanted]: [FoodItem, boolean]): Promise<void> {
    const { addFavoriteFood, removeFavoriteFood } = ownFoodsApi(scope.value)
    const key = scope.value.keys.favorites()
    await (isWanted ? addFavoriteFood : removeFavoriteFood)(food.id)
    changeAnswer<FavoriteFood[]>(queryClient, key, (listed) => {
      const others = listed.filter(({ id }) => id !== food.id)
      const favoritedOnUtc = new Date().toISOString()
      return isWanted ? [{ ...food, favoritedOnUtc }, ...others] : others
    })
    toast.success(isWanted ? 'Добавлено в избранное' : 'Удалено из избранного')
  }
  const { mutateAsync } = useWrite({
    write: mark,
    ifLost: 'looksItself',
    listStale: () => [scope.value.keys.favorites(), [...queryKeys.food.all(), 'search']],
  })

  const isFavorite = ({ id }: FoodItem): boolean => changes.get(id) ?? listedIds.value.has(id)
  const isChanging = ({ id }: FoodItem): boolean => changes.has(id)

  async function toggle(food: FoodItem): Promise<void> {
    if (isChanging(food)) return
    const isWanted = !isFavorite(food)
    changes.set(food.id, isWanted)
    await mutateAsync([food, isWanted]).catch(() => undefined) // the mutation shows a toast
    changes.delete(food.id)
  }
  return { isFavorite, isChanging, toggle }
}
