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

export const useCreatePoseTemplate = () => useWrite(poseTemplatesApi.create, () => ALL_POSES, null)

export const useUpdatePoseTemplate = () =>
  useWrite(
    ({ id, ...pose }: NewPose & { id: number }) => poseTemplatesApi.update(id, pose),
    () => ALL_POSES,
    'Не удалось обновить позу',
  )

export const useDeletePoseTemplate = () =>
  useWrite(poseTemplatesApi.delete, () => ALL_POSES, 'Не удалось удалить позу')
