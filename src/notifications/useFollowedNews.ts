import { useQueryClient, type QueryKey } from '@tanstack/vue-query'
import { watch } from 'vue'

/** Screens that show what news tell of ask again when the bell has some. */
export function useFollowedNews(
  /** Changes with each piece of news; 0 when all have been read. */
  getMark: () => string | number | undefined,
  keys: readonly QueryKey[],
): void {
  const queryClient = useQueryClient()
  watch(getMark, (mark, before) => {
    if (!mark || before === undefined) return
    // What is on its way, as at the start, comes with the news.
    for (const queryKey of keys) {
      void queryClient.invalidateQueries({ queryKey }, { cancelRefetch: false })
    }
  })
}
