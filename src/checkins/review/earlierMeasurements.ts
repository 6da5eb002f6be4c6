/*
 * Picks the record to compare a check-in with by testing only the newest one, by its day and its
 * figures.
 */
import { formatDateInTimeZone } from '@/core/dates'
import type { Checkin } from '@/domain/checkin'
import type { MeasurementsEntry, MeasurementValue } from '@/domain/progress'

/**
 * Sorted, so that the order of points doesn't matter: 72.6 for point 2 and 91.2 for point 1 give
 * "1: 91.2,2: 72.6" either way.
 */
const toText = (values: readonly MeasurementValue[]): string =>
  values
    .map(({ measurementPointId, value }) => `${measurementPointId}: ${value}`)
    .sort()
    .join()

/** The client's latest recorded measurements, leaving out the copy of those sent with this check-in. */
export function findEarlierMeasurements(
  /** Latest first. */
  recorded: readonly MeasurementsEntry[],
  { submittedOnUtc, data }: Pick<Checkin, 'submittedOnUtc' | 'data'>,
  timeZone: string | null | undefined,
): MeasurementsEntry | undefined {
  const [newest, former] = recorded
  const isOfThatDay =
    !submittedOnUtc ||
    newest?.recordedDate === formatDateInTimeZone(new Date(submittedOnUtc), timeZone)
  const isOwn = newest && isOfThatDay && toText(newest.entries) === toText(data?.measurements ?? [])
  // Undefined when the copy is the only record or nothing was recorded.
  return isOwn ? former : newest
}
