import { useQuery } from '@tanstack/vue-query'

import { useWrite } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { NewPose } from '@/domain/progress'

import { poseTemplatesApi } from './api'

const FIVE_MINUTES = 300_000

const ALL_POSES = [queryKeys.poseTemplates.all()]

/** The poses of the trainer, or of the client's trainer; built-in ones come first. */
export const usePoseTemplates = () =>
  useQuery({
    queryKey: queryKeys.poseTemplates.list(),
    queryFn: ({ signal }) => poseTemplatesApi.getAll(signal),
    staleTime: FIVE_MINUTES,
  })

export const useCreatePoseTemplate = () =>
  useWrite({
    write: poseTemplatesApi.create,
    ifLost: 'looksItself',
    listStale: () => ALL_POSES,
    failure: null,
  })

export const useUpdatePoseTemplate = () =>
  useWrite({
    write: ({ id, ...pose }: NewPose & { id: number }) => poseTemplatesApi.update(id, pose),
    ifLost: 'looksItself',
    listStale: () => ALL_POSES,
    failure: 'Не удалось обновить позу',
  })

export const useDeletePoseTemplate = () =>
  useWrite({
    write: poseTemplatesApi.delete,
    ifLost: 'looksItself',
    listStale: () => ALL_POSES,
    failure: 'Не удалось удалить позу',
  })
