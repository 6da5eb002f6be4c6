import { computed } from 'vue'

import type { MeasurementValue } from '@/domain/progress'
import { toast } from '@/ui/toast'
import { useForm } from '@/ui/useForm'

/** The typed measurements. Values of points no longer selected are kept but not sent. */
export function useMeasurementsForm(
  listPointIds: () => readonly number[],
  /** Saves the measurements, and shows an error message if that fails. */
  record: (entries: MeasurementValue[]) => Promise<unknown>,
) {
  const form = useForm<{ girths: Record<string, number> }>({
    begin: () => ({ girths: {} }),
    async save() {
      await record(entries.value)
      toast.success('Замеры записаны')
    },
  })
  const { values } = form

  const girths = computed(() => new Map(Object.entries(values.value.girths)))
  const entries = computed(() =>
    listPointIds()
      .map((id) => ({ measurementPointId: id, value: girths.value.get(String(id)) ?? 0 }))
      .filter(({ value }) => value > 0),
  )

  function enter(pointId: number, value: number | null): void {
    const { [pointId]: _, ...others } = values.value.girths
    values.value.girths = value === null ? others : { ...others, [pointId]: value }
  }

  return { form, girths, entries, enter }
}
