import { toValue, type MaybeRefOrGetter } from 'vue'

import { removeSurely, sendSurely } from '@/core/lostAnswers'
import { useQueryById, useWrite, type RecordId } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { DailyTarget } from '@/domain/progress'

import { dailyTargetApi } from './api'

const { progress } = queryKeys

export const useClientDailyTarget = (clientId: RecordId) =>
  useQueryById(clientId, progress.dailyTarget, dailyTargetApi.getDailyTarget)

export const useClientDailySteps = (
  clientId: RecordId,
  queryScope: MaybeRefOrGetter<string | null>,
) =>
  useQueryById(
    clientId,
    (id) => progress.dailySteps(id, toValue(queryScope)),
    dailyTargetApi.getDailyStepsHistory,
  )

interface AssignedTarget {
  clientId: string
  data: DailyTarget
}

const { getDailyTarget, assignDailyTarget, removeDailyTarget } = dailyTargetApi

export const useAssignDailyTarget = () =>
  useWrite(
    ({ clientId, data }: AssignedTarget) =>
      sendSurely(
        () => assignDailyTarget(clientId, data),
        () => getDailyTarget(clientId),
        ({ targetSteps, trainerComment }) =>
          targetSteps === data.targetSteps && trainerComment === data.trainerComment,
      ),
    ({ clientId }) => [progress.dailyTarget(clientId)],
    'Не удалось сохранить цель',
  )

export const useRemoveDailyTarget = () =>
  useWrite(
    (clientId: string) =>
      removeSurely(
        () => removeDailyTarget(clientId),
        async () => (await getDailyTarget(clientId)) !== null,
      ),
    (clientId) => [progress.dailyTarget(clientId)],
    'Не удалось удалить цель',
  )
