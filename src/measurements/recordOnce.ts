import { createOnce } from '@/core/lostAnswers'
import type { MeasurementsEntry, OwnMeasurements } from '@/domain/progress'

/** Whether the day's latest values are the given ones; in `sets` the latest of a day comes first. */
const isLatest = (
  sets: readonly MeasurementsEntry[],
  { recordedDate, entries }: OwnMeasurements,
): boolean => {
  const values = sets.flatMap((set) => (set.recordedDate === recordedDate ? set.entries : []))
  return entries.every(
    ({ measurementPointId: id, value }) =>
      values.find(({ measurementPointId }) => measurementPointId === id)?.value === value,
  )
}

/** Records measurements exactly once: after a lost answer it first checks whether they were stored. */
export const recordOnce = <Measurements extends OwnMeasurements>(
  send: (measurements: Measurements) => Promise<unknown>,
  read: (measurements: Measurements) => Promise<readonly MeasurementsEntry[]>,
): ((measurements: Measurements) => Promise<unknown>) =>
  createOnce<Measurements, void, unknown>({
    toKey: (measurements) => JSON.stringify(measurements),
    remember: () => undefined,
    send,
    find: async (measurements) => isLatest(await read(measurements), measurements) || undefined,
  })
