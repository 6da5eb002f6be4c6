import { useQueryClient, type FetchQueryOptions, type QueryKey } from '@tanstack/vue-query'

/** Fetches a query that will probably be needed next, unless its answer is fresh. */
export function useFetchAhead() {
  const queryClient = useQueryClient()

  return async <Data, Key extends QueryKey>(
    options: FetchQueryOptions<Data, Error, Data, Key>,
  ): Promise<Data> => {
    await queryClient.fetchQuery(options)
    // An answer from the device's storage gets its real age only after a tick.
    await new Promise((resolve) => setTimeout(resolve))
    return queryClient.fetchQuery(options)
  }
}
