/*
 * Adds, renames and deletes pose templates for a page that lists them. Each change waits for its
 * mutation before success is reported, and a deletion has to be confirmed first. The page also
 * gets `deletedId`, with which it can treat a pose as deleted before the list has been read again.
 */
import { computed, ref } from 'vue'

import type { PoseTemplate } from '@/domain/progress'
import {
  useCreatePoseTemplate,
  useDeletePoseTemplate,
  usePoseTemplates,
  useUpdatePoseTemplate,
} from '@/settings/poseTemplates'
import { announce } from '@/ui/announce'
import { useConfirmDialog } from '@/ui/confirm'
import { toast } from '@/ui/toast'

export function useOwnPoses() {
  const query = usePoseTemplates()
  const { confirm } = useConfirmDialog()
  const { mutateAsync: create } = useCreatePoseTemplate()
  const { mutateAsync: update } = useUpdatePoseTemplate()
  // Kept whole, since `deletedId` reads its state: the id is there as soon as the deletion starts,
  // stays after success, and is withdrawn if the deletion fails, for instance because photos use
  // the pose.
  const deletion = useDeletePoseTemplate()
  const isAdding = ref(false)

  async function add(name: string): Promise<void> {
    // If this fails, `isAdding` stays true and the error goes on to the caller.
    await create(name)
    isAdding.value = false
    toast.success('Поза добавлена')
  }

  async function rename({ id, displayOrder }: PoseTemplate, name: string): Promise<void> {
    // The update carries the order as well, so the present one is sent back unchanged along with
    // the new name.
    await update({ id, name, displayOrder })
    toast.success('Поза обновлена')
  }

  async function remove({ id, name }: PoseTemplate): Promise<void> {
    const isWanted = await confirm({
      title: `Удалить позу «${name}»?`,
      description: 'Удаление невозможно, если есть фото с этой позой.',
      confirmText: 'Удалить',
      variant: 'destructive',
    })
    if (isWanted) await announce(deletion.mutateAsync(id), 'Поза удалена')
  }

  return {
    query,
    isAdding,
    add,
    rename,
    remove,
    /** The deleted pose stays in the list until the list was read again. */
    deletedId: computed(() => (deletion.isError.value ? undefined : deletion.variables.value)),
  }
}
