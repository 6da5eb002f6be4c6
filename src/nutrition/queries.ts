import { useMutation, useQueryClient, type QueryClient, type QueryKey } from '@tanstack/vue-query'
import { toValue, type MaybeRefOrGetter } from 'vue'

import { createOnce } from '@/core/lostAnswers'
import {
  invalidate,
  invalidateTwice,
  useQueryById,
  waitForScreens,
  type RecordId,
  type WriteFailure,
} from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { MacroTargetsUpdate, NewNutritionPlan } from '@/domain/nutrition'
import { toast } from '@/ui/toast'

import { nutritionPlansApi } from './api'

/** When the service has measured the diary against new targets. */
const DIARY_DELAY = 2000

export const useNutritionPlan = (clientId: RecordId) =>
  useQueryById(clientId, queryKeys.nutrition.plan, nutritionPlansApi.getPlan)

/** Everything in food diaries that is compared with the client's targets. */
const listDiaryViews = (clientId: string): QueryKey[] => [
  queryKeys.food.trainer.targetHistory(clientId),
  queryKeys.food.trainer.summary(clientId),
  ['food-diary', 'week-adherence', clientId],
  ['food-diary', 'trainer', 'day', clientId],
  queryKeys.food.diary.all(),
  queryKeys.food.self.all(),
]

/** Lasts until the plan has been read again: also after a failure, when only the answer may be lost. */
async function changePlan(
  queryClient: QueryClient,
  clientId: string,
  change: () => Promise<unknown>,
): Promise<void> {
  const keys = [queryKeys.nutrition.plan(clientId)]
  try {
    await change()
  } finally {
    invalidate(queryClient, keys)
  }
  await waitForScreens(queryClient, keys)
}

function refreshTargets(queryClient: QueryClient, clientId: string): void {
  invalidate(queryClient, [queryKeys.nutrition.macrosHistory(clientId)])
  invalidateTwice(queryClient, listDiaryViews(clientId), DIARY_DELAY)
}

const TARGETS = ['calories', 'protein', 'fat', 'carbs'] as const

export function useCreateNutritionPlan(failure: WriteFailure = 'Не удалось создать план') {
  const queryClient = useQueryClient()
  const create = createOnce<NewNutritionPlan, null, true>({
    toKey: ({ clientId }) => clientId,
    remember: () => null, // there was none
    async send(plan) {
      await nutritionPlansApi.createPlan(plan)
      return true
    },
    async find(plan) {
      const found = await nutritionPlansApi.getPlan(plan.clientId)
      return found && TARGETS.every((name) => found[name] === plan[name]) ? true : undefined
    },
  })
  return useMutation({
    mutationFn: (plan: NewNutritionPlan) =>
      changePlan(queryClient, plan.clientId, () => create(plan)),
    onSuccess: (_, { clientId }) => refreshTargets(queryClient, clientId),
    meta: { failure },
  })
}

interface PlanWrite<Value> {
  write: (clientId: string, value: Value) => Promise<void>
  done: string
  failure: string
}

/** Writes for the client who is on screen when it begins. */
function usePlanWrite<Value>(
  clientId: MaybeRefOrGetter<string>,
  { write, done, failure }: PlanWrite<Value>,
) {
  const queryClient = useQueryClient()
  return useMutation({
    mutationFn(value: Value) {
      const currentId = toValue(clientId)
      return changePlan(queryClient, currentId, () => write(currentId, value))
    },
    onSuccess: () => toast.success(done),
    meta: { failure },
  })
}

export function useUpdateMacros(clientId: MaybeRefOrGetter<string>) {
  const queryClient = useQueryClient()
  return usePlanWrite<MacroTargetsUpdate>(clientId, {
    write: (writtenId, targets) =>
      nutritionPlansApi
        .updateMacros(writtenId, targets)
        .finally(() => refreshTargets(queryClient, writtenId)),
    done: 'Макросы обновлены',
    failure: 'Не удалось обновить макросы',
  })
}

export const useUpdateRecommendations = (clientId: MaybeRefOrGetter<string>) =>
  usePlanWrite(clientId, {
    write: nutritionPlansApi.updateRecommendations,
    done: 'Заметки обновлены',
    failure: 'Не удалось сохранить заметки',
  })

export const useRecommendSupplements = (clientId: MaybeRefOrGetter<string>) =>
  usePlanWrite(clientId, {
    write: nutritionPlansApi.recommendSupplements,
    done: 'Добавки обновлены',
    failure: 'Не удалось обновить добавки',
  })

/** 0 takes the norm away. */
export const useSetWaterIntake = (clientId: MaybeRefOrGetter<string>) =>
  usePlanWrite(clientId, {
    write: nutritionPlansApi.setWaterIntake,
    done: 'Норма воды обновлена',
    failure: 'Не удалось обновить норму воды',
  })
