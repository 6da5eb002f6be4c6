import { formatDateInTimeZone } from '@/core/dates'
import type { Checkin } from '@/domain/checkin'
import type { MeasurementsEntry, MeasurementValue } from '@/domain/progress'

const toText = (values: readonly MeasurementValue[]): string =>
  values
    .map(({ measurementPointId, value }) => `${measurementPointId}: ${value}`)
    .sort()
    .join()

/** Skips the set that the check-in itself has recorded, which would show no difference. */
export function findEarlierMeasurements(
  /** Sorted from the latest set. */
  recorded: readonly MeasurementsEntry[],
  { submittedOnUtc, data }: Pick<Checkin, 'submittedOnUtc' | 'data'>,
  timeZone: string | null | undefined,
): MeasurementsEntry | undefined {
  const [newest, former] = recorded
  const isOwn =
    submittedOnUtc &&
    newest?.recordedDate === formatDateInTimeZone(new Date(submittedOnUtc), timeZone) &&
    toText(newest.entries) === toText(data?.measurements ?? [])
  return isOwn ? former : newest
}
