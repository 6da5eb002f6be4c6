import { computed, type Ref } from 'vue'

import { formatShortDate } from '@/core/format'
import type { MeasurementsEntry } from '@/domain/progress'
import { useConfirmDialog } from '@/ui/confirm'
import { toast } from '@/ui/toast'

interface Deletion {
  /** Deletes a measurement set, and shows an error message if that fails. */
  mutateAsync: (id: string) => Promise<void>
  isPending: Readonly<Ref<boolean>>
}

/** The latest measurement set; of several on that date, the first in the list. */
export const findLatest = (sets: readonly MeasurementsEntry[]): MeasurementsEntry | undefined =>
  sets.toSorted((a, b) => b.recordedDate.localeCompare(a.recordedDate))[0]

/** The latest measurement set, the only one that can be deleted. */
export function useLatestMeasurement(
  sets: Readonly<Ref<readonly MeasurementsEntry[] | undefined>>,
  { mutateAsync, isPending }: Deletion,
) {
  const { confirm } = useConfirmDialog()
  const latest = computed(() => findLatest(sets.value ?? []))

  async function deleteLatestMeasurement(): Promise<void> {
    if (!latest.value || isPending.value) return
    const { id, recordedDate } = latest.value
    const isConfirmed = await confirm({
      title: 'Удалить последний замер?',
      description: `Запись от ${formatShortDate(recordedDate)} будет удалена без возможности восстановления.`,
      confirmText: 'Удалить',
      variant: 'destructive',
    })
    if (!isConfirmed) return
    const isGone = await mutateAsync(id).then(
      () => true,
      () => false,
    )
    if (isGone) toast.success('Замер удалён')
  }

  return { latest, isDeleting: isPending, deleteLatestMeasurement }
}
