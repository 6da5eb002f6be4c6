import { watch } from 'vue'

import { useMarkCheckinFeedbackViewed, type useMyCheckin } from './queries'

/** Tells the trainer that their answer has been seen: once, however often it is read again. */
export function useSeenFeedback({
  data,
  isError,
  fetchStatus,
}: Pick<ReturnType<typeof useMyCheckin>, 'data' | 'isError' | 'fetchStatus'>): void {
  const { mutate: markAsViewed } = useMarkCheckinFeedbackViewed()
  let toldOf: string | undefined

  watch(
    // What is kept on the device may have been seen since.
    () => (fetchStatus.value === 'idle' && !isError.value ? data.value : undefined),
    (checkin) => {
      const { id, feedback } = checkin ?? {}
      if (!id || !feedback || feedback.viewedOnUtc || feedback.givenOnUtc === toldOf) return
      toldOf = feedback.givenOnUtc
      markAsViewed(id)
    },
    { immediate: true },
  )
}
