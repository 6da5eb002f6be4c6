import type { QueryKey } from '@tanstack/vue-query'

import { useWrite } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { ProgressViewMode } from '@/domain/exerciseProgress'
import type { OwnBodyWeight } from '@/domain/progress'

import { recordingWeight, useRecordBodyWeight } from '../bodyWeight'
import { CLIENT_PATHS, SELF_PATHS, type OwnProgressPaths } from './paths'

type KeyOfDay = (queryScope?: string) => QueryKey

/** Everything that differs between clients and trainers who look at their own progress. */
export interface OwnProgressScope {
  /** The view mode for sections that are also part of the client's card. */
  mode: ProgressViewMode
  paths: OwnProgressPaths
  keys: {
    weights: KeyOfDay
    weightTrend: KeyOfDay
    measurements: KeyOfDay
    strengthExercises: () => QueryKey
    strengthProgress: (exerciseId: string) => QueryKey
  }
  /** Keys of the queries that contain measurements. */
  measuredKeys: readonly QueryKey[]
  useRecordWeight: (failure: string) => {
    mutateAsync: (weight: OwnBodyWeight) => Promise<unknown>
  }
  /** Shows the trend's direction in words; otherwise the last weight with its weekly change. */
  namesDirection: boolean
  hasCheckIns: boolean
}

const { my, selfTraining } = queryKeys

export const clientScope: OwnProgressScope = {
  mode: 'client-self',
  paths: CLIENT_PATHS,
  keys: my,
  measuredKeys: [my.measurements(), my.dashboard()],
  useRecordWeight: useRecordBodyWeight,
  namesDirection: false,
  hasCheckIns: true,
}

/** A trainer's own progress. */
export const selfScope: OwnProgressScope = {
  mode: 'self',
  paths: SELF_PATHS,
  keys: selfTraining,
  measuredKeys: [selfTraining.measurements()],
  useRecordWeight: (failure) =>
    useWrite({
      ...recordingWeight(SELF_PATHS),
      listStale: () => [selfTraining.weights(), selfTraining.weightTrend()],
      failure,
    }),
  namesDirection: true,
  hasCheckIns: false,
}
