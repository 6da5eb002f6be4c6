/*
 * Reads nutrition plans and writes changes to them; a `PlanScope` tells a client's plan from the
 * trainer's own. Writes run inside `changePlan`, which invalidates the cached plan whether they
 * succeed or not. After a lost answer the plan is read and compared with what was sent. New
 * targets reach the diary, too: the trainer's own cached days change at once, and the diary
 * queries are invalidated twice, since the service needs time to catch up.
 */
import { useQuery, useQueryClient, type QueryClient } from '@tanstack/vue-query'
import { toValue, type MaybeRefOrGetter } from 'vue'

import { formatLocalDate } from '@/core/dates'
import { createOnce, sendSurely } from '@/core/lostAnswers'
import {
  changeAnswer,
  invalidate,
  invalidateTwice,
  useQueryById,
  useWrite,
  waitForScreens,
  type RecordId,
  type WriteFailure,
} from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import { setTargetsOfDay, type DiaryDay } from '@/domain/foodDiary'
import type { MacroTargetsUpdate, NewNutritionPlan, NutritionPlan } from '@/domain/nutrition'
import { toast } from '@/ui/toast'

import { nutritionPlanApi } from './api'
import { clientPlan, ownPlan, type PlanScope } from './planScope'

/** Milliseconds until the service has compared the diary with new targets. */
const DIARY_DELAY = 2000

type PlanApi = ReturnType<typeof nutritionPlanApi>

export const useNutritionPlan = (clientId: RecordId) =>
  useQueryById(clientId, queryKeys.nutrition.plan, (id) =>
    nutritionPlanApi(clientPlan(id)).getPlan(),
  )

/**
 * `getPlan` is handed over without its object, so it can't depend on `this`; the same holds for
 * the api methods passed to `sendPart`.
 */
export const useOwnNutritionPlan = () =>
  useQuery({ queryKey: ownPlan.planKey, queryFn: nutritionPlanApi(ownPlan).getPlan })

/**
 * Reads the plan again, also after a failure: the change may have been made although its answer was lost.
 */
async function changePlan(
  queryClient: QueryClient,
  { planKey }: PlanScope,
  change: () => Promise<unknown>,
): Promise<void> {
  // There is no catch, so the error still reaches the caller after the invalidation.
  try {
    await change()
  } finally {
    invalidate(queryClient, [planKey])
  }
  // Skipped when the change fails, since the error leaves the function before.
  await waitForScreens(queryClient, [planKey])
}

const refreshTargets = (queryClient: QueryClient, { diaryViews }: PlanScope): void =>
  invalidateTwice(queryClient, diaryViews, DIARY_DELAY)

/** Sets the new targets in the trainer's own cached days. Past days keep the targets that they had. */
function measureDays(
  queryClient: QueryClient,
  { ownDays }: PlanScope,
  targets: MacroTargetsUpdate,
): void {
  // A client's scope has no own days; its diary views get the new targets by being read again.
  if (!ownDays) return
  const today = formatLocalDate(new Date())
  // `ownDays` is the beginning of the days' keys, so this finds every cached day. Dates are
  // compared as text, which works for year-month-day: '2026-04-15' < '2026-04-16'.
  for (const [queryKey] of queryClient.getQueriesData({ queryKey: ownDays })) {
    changeAnswer<DiaryDay>(queryClient, queryKey, (day) =>
      day.date < today ? day : setTargetsOfDay(day, targets),
    )
  }
}

/**
 * A created plan is recognised by these values after a lost answer.
 */
const TARGETS = ['calories', 'protein', 'fat', 'carbs'] as const

interface PlanToCreate {
  scope: PlanScope
  plan: NewNutritionPlan
}

export function useCreateNutritionPlan(failure: WriteFailure = 'Не удалось создать план') {
  const queryClient = useQueryClient()
  // The key is the plan's path, which contains the client's id, so tries for different clients
  // aren't mixed up.
  const create = createOnce<PlanToCreate, null, true>({
    toKey: ({ scope }) => scope.paths.plan,
    remember: () => null, // there is no plan before
    async send({ scope, plan }) {
      await nutritionPlanApi(scope).createPlan(plan)
      return true
    },
    async find({ scope, plan }) {
      const found = await nutritionPlanApi(scope).getPlan()
      // Undefined means that the plan wasn't created: there is none, or at least one of the four
      // targets differs.
      return found && TARGETS.every((name) => found[name] === plan[name]) ? true : undefined
    },
  })
  return useWrite({
    write: (created: PlanToCreate) =>
      changePlan(queryClient, created.scope, async () => {
        await create(created)
        // Reached only once the plan exists, so a failed creation leaves the cached days alone.
        // The new plan has no separate targets for training days, hence the null.
        measureDays(queryClient, created.scope, { ...created.plan, trainingDayMacros: null })
      }),
    ifLost: 'looksItself',
    whenDone: ({ scope }) => refreshTargets(queryClient, scope),
    failure,
  })
}

interface PlanWrite<Value> {
  write: (api: PlanApi, value: Value, scope: PlanScope) => Promise<void>
  done: string
  failure: string
}

/** After a lost answer the plan is read: the write fails only if the plan lacks the change. */
const sendPart = <Part extends Partial<NutritionPlan>>(
  api: PlanApi,
  part: Part,
  send: (part: Part) => Promise<void>,
): Promise<void> =>
  sendSurely(
    () => send(part),
    async () => {
      const plan = await api.getPlan()
      // Laying the part over the plan changes nothing if the plan already has it: with a stored
      // water intake of 2, sending 2 gives the same text, but sending 3 doesn't. Overwriting
      // existing keys keeps their order, so the texts can be compared.
      return plan !== null && JSON.stringify({ ...plan, ...part }) === JSON.stringify(plan)
    },
  )

/** Writes to the plan that is open at the start, even if another client is opened meanwhile. */
function usePlanWrite<Value>(
  scope: MaybeRefOrGetter<PlanScope>,
  { write, done, failure }: PlanWrite<Value>,
) {
  const queryClient = useQueryClient()
  return useWrite({
    write(value: Value) {
      // Resolved once, before anything is awaited, so the api, the invalidated key and the
      // measured days belong to the same plan.
      const written = toValue(scope)
      return changePlan(queryClient, written, () =>
        write(nutritionPlanApi(written), value, written),
      )
    },
    ifLost: 'looksItself',
    whenDone: () => toast.success(done),
    failure,
  })
}

export function useUpdateMacros(scope: MaybeRefOrGetter<PlanScope>) {
  const queryClient = useQueryClient()
  return usePlanWrite<MacroTargetsUpdate>(scope, {
    async write(api, targets, written) {
      try {
        await sendPart(api, targets, api.updateMacros)
        // Skipped if the write failed, so the cached days don't show targets that the plan lacks.
        measureDays(queryClient, written, targets)
      } finally {
        // Runs after a failure as well, since the targets may have been stored all the same.
        refreshTargets(queryClient, written)
      }
    },
    done: 'Макросы обновлены',
    failure: 'Не удалось обновить макросы',
  })
}

export const useUpdateRecommendations = (scope: MaybeRefOrGetter<PlanScope>) =>
  usePlanWrite<string>(scope, {
    // Wrapped under the plan's own field name, so the object that is sent can also be compared
    // with the plan.
    write: (api, recommendations) => sendPart(api, { recommendations }, api.updateRecommendations),
    done: 'Заметки обновлены',
    failure: 'Не удалось сохранить заметки',
  })

export const useRecommendSupplements = (scope: MaybeRefOrGetter<PlanScope>) =>
  usePlanWrite<string[]>(scope, {
    // The order of the list matters in the comparison after a lost answer: the same supplements in
    // another order count as a missing change.
    write: (api, supplements) => sendPart(api, { supplements }, api.recommendSupplements),
    done: 'Добавки обновлены',
    failure: 'Не удалось обновить добавки',
  })

/** 0 removes the recommended amount. */
export const useSetWaterIntake = (scope: MaybeRefOrGetter<PlanScope>) =>
  usePlanWrite<number>(scope, {
    write: (api, waterIntake) => sendPart(api, { waterIntake }, api.setWaterIntake),
    done: 'Норма воды обновлена',
    failure: 'Не удалось обновить норму воды',
  })
