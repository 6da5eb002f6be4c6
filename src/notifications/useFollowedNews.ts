import { useQueryClient, type QueryKey } from '@tanstack/vue-query'
import { watch } from 'vue'

/** Reloads queries when the bell has new notifications. */
export function useFollowedNews(
  /** A value that changes with each new notification; 0 when all are read. */
  getMark: () => string | number | undefined,
  keys: readonly QueryKey[],
): void {
  const queryClient = useQueryClient()
  watch(getMark, (mark, before) => {
    if (!mark || before === undefined) return
    // Queries that are loading already, as at the start, will include the news.
    for (const queryKey of keys) {
      void queryClient.invalidateQueries({ queryKey }, { cancelRefetch: false })
    }
  })
}
