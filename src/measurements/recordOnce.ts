import { createOnce } from '@/core/lostAnswers'
import type { MeasurementsEntry, OwnMeasurements } from '@/domain/progress'

/** What was measured last on a day comes first. */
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

/** A set whose answer was lost is looked for before it can be recorded a second time. */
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
