import { computed, ref } from 'vue'

import { useCreation } from '@/core/useCreation'
import type { PoseTemplate } from '@/domain/progress'
import {
  useCreatePoseTemplate,
  useDeletePoseTemplate,
  usePoseTemplates,
  useUpdatePoseTemplate,
} from '@/settings/poseTemplates'
import { useConfirmDialog } from '@/ui/confirm'
import { toast } from '@/ui/toast'

/** The position after the trainer's last own pose, or after the built-in ones. */
export function nextDisplayOrder(poses: readonly PoseTemplate[]): number {
  const own = poses.filter(({ isSystem }) => !isSystem)
  if (own.length === 0) return poses.length + 1
  return Math.max(...own.map(({ displayOrder }) => displayOrder)) + 1
}

export function useOwnPoses() {
  const query = usePoseTemplates()
  const { confirm } = useConfirmDialog()
  const { mutateAsync: sendNew } = useCreatePoseTemplate()
  const { mutateAsync: update } = useUpdatePoseTemplate()
  const deletion = useDeletePoseTemplate()
  const isAdding = ref(false)

  function finishAdding(): void {
    isAdding.value = false
    toast.success('Поза добавлена')
  }
  const { create, isInDoubt } = useCreation(query, finishAdding, 'Не удалось добавить позу')

  async function add(name: string): Promise<void> {
    // Waits for a running refetch, so that the list contains the pose added before.
    const { data = [] } = query.isFetching.value
      ? await query.refetch({ cancelRefetch: false })
      : { data: query.data.value }
    await create(() => sendNew({ name, displayOrder: nextDisplayOrder(data) }))
    finishAdding()
  }

  async function rename({ id, displayOrder }: PoseTemplate, name: string): Promise<void> {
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
    if (isWanted) deletion.mutate(id, { onSuccess: () => toast.success('Поза удалена') })
  }

  return {
    query,
    isAdding,
    isInDoubt,
    add,
    rename,
    remove,
    /** The deleted pose stays in the list until the list was read again. */
    deletedId: computed(() => (deletion.isError.value ? undefined : deletion.variables.value)),
  }
}
