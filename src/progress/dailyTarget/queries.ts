/*
 * Wraps the target and step requests in query and write hooks. Both writes name the target's key
 * as stale, and both bring a wasDone check that reads the target back and compares it with what
 * the write should have left behind.
 */
import { toValue, type MaybeRefOrGetter } from 'vue'

import { useQueryById, useWrite, type RecordId } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { DailyTarget } from '@/domain/progress'

import { dailyTargetApi } from './api'

const { progress } = queryKeys

export const useClientDailyTarget = (clientId: RecordId) =>
  useQueryById(clientId, progress.dailyTarget, dailyTargetApi.getDailyTarget)

/**
 * The scope is part of the key alone; the request takes just the client's id. toValue runs inside
 * the key function, so a ref or getter is read each time the key is built.
 */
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
  useWrite({
    write: ({ clientId, data }: AssignedTarget) => assignDailyTarget(clientId, data),
    // If no target is stored, the first comparison is already false, so target.trainerComment is
    // not read from null.
    async wasDone({ clientId, data }) {
      const target = await getDailyTarget(clientId)
      return (
        target?.targetSteps === data.targetSteps && target.trainerComment === data.trainerComment
      )
    },
    listStale: ({ clientId }) => [progress.dailyTarget(clientId)],
    failure: 'Не удалось сохранить цель',
  })

export const useRemoveDailyTarget = () =>
  useWrite({
    write: removeDailyTarget,
    wasDone: async (clientId) => (await getDailyTarget(clientId)) === null,
    listStale: (clientId) => [progress.dailyTarget(clientId)],
    failure: 'Не удалось удалить цель',
  })
