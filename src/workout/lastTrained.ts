/*
 * Finds the latest date on which a training day was done, from the service's status and the
 * results this device knows.
 */
import { toValue, type MaybeRefOrGetter } from 'vue'

import { isDone } from '@/domain/workout'

import { useKnownResults } from './dayResults'
import { useProgramDaysStatus } from './queries'
import { clientScope } from './scope'

/** The last date of each day of the client's program, results not sent yet included. */
export function useLastTrained(programId: MaybeRefOrGetter<string>) {
  const { data: told, dataUpdatedAt } = useProgramDaysStatus(programId)
  const { complete } = useKnownResults(clientScope)

  return (dayId: string): string | null => {
    // An empty list, dated like the status, makes `complete` return just what the device adds.
    const untold = { data: [], dataUpdatedAt: dataUpdatedAt.value }
    const news = complete([toValue(programId), dayId], untold) ?? []
    const known = told.value?.find(({ trainingDayId }) => trainingDayId === dayId)
    const dates = news.filter(isDone).map(({ recordedDate }) => recordedDate)
    // ISO dates sort correctly as text; the empty string comes first and ends up as null.
    return [known?.lastCompletedDate ?? '', ...dates].sort().at(-1) || null
  }
}
