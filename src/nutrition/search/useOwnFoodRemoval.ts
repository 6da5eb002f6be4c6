/*
 * Deletes one of the owner's foods after asking for confirmation. `removeFood` keeps the id in the
 * shared `removedIds` while the deletion runs, and the write cleans up the cache and shows the
 * toast once it has succeeded.
 */
import { useQueryClient } from '@tanstack/vue-query'
import { reactive } from 'vue'

import { useWrite } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { FoodItem } from '@/domain/food'
import { announce } from '@/ui/announce'
import { useConfirmDialog } from '@/ui/confirm'
import { toast } from '@/ui/toast'

import { ownFoodsApi } from '../foodDiaryApi'
import { forgetFood } from '../forgetFood'
import { useOwnDiaryScope } from '../scope'

export function useOwnFoodRemoval() {
  const queryClient = useQueryClient()
  const scope = useOwnDiaryScope()
  const { confirm } = useConfirmDialog()
  const removedIds = reactive(new Set<string>())

  const { mutateAsync } = useWrite({
    // Names the food by id, so sending it again after a lost answer can't delete a different one.
    write: (id: string) => ownFoodsApi(scope.value).deleteCustomFood(id),
    ifLost: 'sendAgain',
    whenDone(id) {
      forgetFood(queryClient, scope.value, id)
      toast.success('Продукт удалён из ваших продуктов')
    },
    // The scope adds its diary keys: `diary.all()` for a client, `self.all()` for a trainer.
    // Favourites and searches are included because the food may be listed there too.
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
    // Only after the confirmation, so a declined dialog leaves the set unchanged.
    removedIds.add(id)
    await announce(mutateAsync(id))
    removedIds.delete(id)
  }
  return { removedIds, removeFood }
}
