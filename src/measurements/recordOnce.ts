import { createOnce } from '@/core/lostAnswers'
import type { MeasurementsEntry, OwnMeasurements } from '@/domain/progress'

/** A set whose answer was lost is looked for before it can be recorded a second time. */
export const recordOnce = <Measurements extends OwnMeasurements>(
  send: (measurements: Measurements) => Promise<unknown>,
  read: (measurements: Measurements) => Promise<readonly MeasurementsEntry[]>,
): ((measurements: Measurements) => Promise<unknown>) =>
  createOnce<Measurements, void, unknown>({
    toKey: (measurements) => JSON.stringify(measurements),
    remember: () => undefined,
    send,
    async find(measurements) {
      const sets = await read(measurements)
      const ofDay = sets.filter(({ recordedDate }) => recordedDate === measurements.recordedDate)
      return ofDay.find((set) =>
        measurements.entries.every(({ measurementPointId, value }) =>
          set.entries.some(
            (entry) => entry.measurementPointId === measurementPointId && entry.value === value,
          ),
        ),
      )
    },
  })
