import type { QueryKey } from '@tanstack/vue-query'

import { useWrite } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { ProgressViewMode } from '@/domain/exerciseProgress'
import type { OwnBodyWeight } from '@/domain/progress'

import { recordWeight, useRecordBodyWeight } from '../bodyWeight'
import { CLIENT_PATHS, SELF_PATHS, type OwnProgressPaths } from './paths'

type KeyOfDay = (queryScope?: string) => QueryKey

/** All that differs between those who follow their own progress; what they see of it is the same. */
export interface OwnProgressScope {
  /** By which sections that trainers see of their clients, too, know who looks. */
  mode: ProgressViewMode
  paths: OwnProgressPaths
  keys: {
    weights: KeyOfDay
    weightTrend: KeyOfDay
    measurements: KeyOfDay
    strengthExercises: () => QueryKey
    strengthProgress: (exerciseId: string) => QueryKey
  }
  /** What tells of measurements. */
  measuredKeys: readonly QueryKey[]
  useRecordWeight: (failure: string) => {
    mutateAsync: (weight: OwnBodyWeight) => Promise<unknown>
  }
  /** The trend says where the weight goes; else the last weight stands beside its weekly change. */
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

/** Trainers, for themselves. */
export const selfScope: OwnProgressScope = {
  mode: 'self',
  paths: SELF_PATHS,
  keys: selfTraining,
  measuredKeys: [selfTraining.measurements()],
  useRecordWeight: (failure) =>
    useWrite(
      (weight: OwnBodyWeight) => recordWeight(SELF_PATHS, weight),
      () => [selfTraining.weights(), selfTraining.weightTrend()],
      failure,
    ),
  namesDirection: true,
  hasCheckIns: false,
}
