import { watch } from 'vue'

import { useMarkCheckinFeedbackViewed, type useMyCheckin } from './queries'

/** Marks the trainer's feedback as seen, once per feedback. After a failure, its next reading is the next try. */
export function useSeenFeedback({
  data,
  isError,
  fetchStatus,
}: Pick<ReturnType<typeof useMyCheckin>, 'data' | 'isError' | 'fetchStatus'>): void {
  const { mutateAsync: markAsViewed } = useMarkCheckinFeedbackViewed()
  let toldOf: string | undefined

  watch(
    // Only fresh data: in a cached copy the feedback may wrongly be marked as unseen.
    () => (fetchStatus.value === 'idle' && !isError.value ? data.value : undefined),
    (checkin) => {
      const { id, feedback } = checkin ?? {}
      if (!id || !feedback || feedback.viewedOnUtc || feedback.givenOnUtc === toldOf) return
      toldOf = feedback.givenOnUtc
      markAsViewed(id).catch(() => (toldOf = undefined))
    },
    { immediate: true },
  )
}
