/*
 * Keeps the user's choice of measurement points in the browser's storage, behind a writable
 * computed. Stored and newly chosen ids pass through one filter, so the list holds known points in
 * the order of their labels.
 */
import { computed, ref } from 'vue'

import { parseKept } from '@/core/isRecord'
import { deviceValues } from '@/core/webStorage'
import { labelOptions } from '@/domain/labels'
import { MEASUREMENT_LABELS, MeasurementType } from '@/domain/progress'

const KEY = 'selfProgress.measurementPoints'
const USUAL: readonly number[] = Object.values(MeasurementType)

export const POINTS = labelOptions(MEASUREMENT_LABELS)

/**
 * Built from POINTS rather than from `ids`, so unknown, repeated or non-numeric entries drop out.
 */
const inOrder = (ids: readonly unknown[]): number[] =>
  POINTS.map(({ id }) => id).filter((id) => ids.includes(id))

/** The measurement points that the user has chosen, stored in this browser. */
export function useTrackedPoints() {
  const kept = parseKept(deviceValues.read(KEY))
  // Anything but a stored array falls back to the usual points; a stored empty array stays empty.
  const ids = ref(inOrder(Array.isArray(kept) ? kept : USUAL))
  return computed({
    get: () => ids.value,
    set(chosen: readonly number[]) {
      ids.value = inOrder(chosen)
      deviceValues.write(KEY, JSON.stringify(ids.value))
    },
  })
}
