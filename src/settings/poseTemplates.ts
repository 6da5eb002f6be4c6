/*
 * Keeps the pose list in one cached query and changes it through three writes. Each write names
 * the shared root key of the pose templates as stale. Where an answer may be lost, creating and
 * updating settle the outcome by reading the list again, while deleting is simply sent again.
 */
import { useQuery } from '@tanstack/vue-query'

import { useNewRecord } from '@/core/newRecords'
import { refreshSoon, useWrite } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { NewPose, PoseTemplate } from '@/domain/progress'

import { poseTemplatesApi } from './api'

const FIVE_MINUTES = 300_000

const ALL_POSES = [queryKeys.poseTemplates.all()]

/** The poses of the trainer, or of the client's trainer; built-in ones come first. */
export const usePoseTemplates = () =>
  useQuery({
    queryKey: queryKeys.poseTemplates.list(),
    queryFn: ({ signal }) => poseTemplatesApi.getAll(signal),
    staleTime: FIVE_MINUTES,
    refetchInterval: refreshSoon(false),
  })

/** The position after the trainer's last own pose, or after the built-in ones. */
function nextDisplayOrder(poses: readonly PoseTemplate[]): number {
  // Positions of built-in poses count only while there is no own pose: own positions 7 and 9 give
  // 10, whatever the built-in ones have.
  const own = poses.filter(({ isSystem }) => !isSystem)
  // Math.max of an empty list would be -Infinity. Five built-in poses give 6, and an empty list
  // gives 1.
  if (own.length === 0) return poses.length + 1
  return Math.max(...own.map(({ displayOrder }) => displayOrder)) + 1
}

/** Adds a pose with this name. */
export const useCreatePoseTemplate = () =>
  useWrite({
    write: useNewRecord({
      send: (name: string, poses = []) =>
        poseTemplatesApi.create({ name, displayOrder: nextDisplayOrder(poses) }),
      toKey: queryKeys.poseTemplates.list,
      list: () => poseTemplatesApi.getAll(),
      // The name alone could match a built-in pose that is called the same.
      isIt: (pose, name) => pose.name === name && !pose.isSystem,
    }),
    ifLost: 'looksItself',
    listStale: () => ALL_POSES,
    failure: 'Не удалось добавить позу',
  })

export const useUpdatePoseTemplate = () =>
  useWrite({
    write: ({ id, ...pose }: NewPose & { id: number }) => poseTemplatesApi.update(id, pose),
    // The id alone proves nothing, since the pose had it before the update; the new name and
    // position must be there too.
    wasDone: async ({ id, name, displayOrder }) =>
      (await poseTemplatesApi.getAll()).some(
        (pose) => pose.id === id && pose.name === name && pose.displayOrder === displayOrder,
      ),
    listStale: () => ALL_POSES,
    failure: 'Не удалось обновить позу',
  })

export const useDeletePoseTemplate = () =>
  useWrite({
    write: poseTemplatesApi.delete,
    ifLost: 'sendAgain',
    listStale: () => ALL_POSES,
    failure: 'Не удалось удалить позу',
  })
