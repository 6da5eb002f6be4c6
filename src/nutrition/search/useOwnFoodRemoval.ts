import { useQueryClient } from '@tanstack/vue-query'
import { reactive } from 'vue'

import { changeAnswer, useWrite } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { BarcodeLookupResult, FoodItem, FoodSearchPage } from '@/domain/food'
import { announce } from '@/ui/announce'
import { useConfirmDialog } from '@/ui/confirm'
import { toast } from '@/ui/toast'

import { ownFoodsApi } from '../foodDiaryApi'
import { useOwnDiaryScope } from '../scope'

export function useOwnFoodRemoval() {
  const queryClient = useQueryClient()
  const scope = useOwnDiaryScope()
  const { confirm } = useConfirmDialog()
  const removedIds = reactive(new Set<string>())

  function forget(removedId: string): void {
    changeAnswer<FoodItem[]>(queryClient, scope.value.keys.custom(), (foods) =>
      foods.filter(({ id }) => id !== removedId),
    )
    const searches = { queryKey: [...queryKeys.food.all(), 'search'] }
    queryClient.setQueriesData<FoodSearchPage>(
      searches,
      (page) => page && { ...page, items: page.items.filter(({ id }) => id !== removedId) },
    )
    const lookUps = queryClient.getQueriesData<BarcodeLookupResult | null>({
      queryKey: queryKeys.food.barcode.all(),
    })
    for (const [queryKey, found] of lookUps) {
      if (found?.foodId === removedId) queryClient.removeQueries({ queryKey })
    }
    toast.success('Продукт удалён из ваших продуктов')
  }
  const { mutateAsync } = useWrite({
    write: (id: string) => ownFoodsApi(scope.value).deleteCustomFood(id),
    ifLost: 'sendAgain',
    whenDone: forget,
    listStale: () => [
      scope.value.keys.custom(),
      scope.value.keys.favorites(),
      [...queryKeys.food.all(), 'search'],
      ...scope.value.stale,
    ],
  })

  async function removeFood({ id, name }: FoodItem): Promise<void> {
    const isMeant = await confirm({
      title: 'Удалить продукт?',
      description: `«${name}» исчезнет из поиска и избранного. Уже записанные приёмы пищи останутся в дневнике.`,
      confirmText: 'Удалить',
      variant: 'destructive',
    })
    if (!isMeant) return
    removedIds.add(id)
    await announce(mutateAsync(id))
    removedIds.delete(id)
  }
  return { removedIds, removeFood }
}
