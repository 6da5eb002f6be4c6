import { watch } from 'vue'

import { useMarkCheckinFeedbackViewed, type useMyCheckin } from '../queries'

type CheckinQuery = Pick<ReturnType<typeof useMyCheckin>, 'data' | 'isFetching' | 'isError'>

/** Tells the trainer once that the answer was seen; what is shown from the device may be old. */
export function useSeenFeedback({ data, isFetching, isError }: CheckinQuery): void {
  const { mutate: markAsViewed } = useMarkCheckinFeedbackViewed()
  const told = new Set<string>()

  watch(
    () => (isFetching.value || isError.value ? undefined : data.value),
    (checkin) => {
      const { givenOnUtc, viewedOnUtc } = checkin?.feedback ?? {}
      if (!checkin || !givenOnUtc || viewedOnUtc || told.has(givenOnUtc)) return
      told.add(givenOnUtc)
      markAsViewed(checkin.id)
    },
    { immediate: true },
  )
}
