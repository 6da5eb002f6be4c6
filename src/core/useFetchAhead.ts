import { useQueryClient, type FetchQueryOptions, type QueryKey } from '@tanstack/vue-query'

/** Fetches what will be asked for next, unless the service has told it lately. */
export function useFetchAhead() {
  const queryClient = useQueryClient()

  return async <Data, Key extends QueryKey>(
    options: FetchQueryOptions<Data, Error, Data, Key>,
  ): Promise<Data> => {
    await queryClient.fetchQuery(options)
    // That may have been an old answer from this device, whose age is known a moment later.
    await new Promise((resolve) => setTimeout(resolve))
    return queryClient.fetchQuery(options)
  }
}
