import type { QueryClient } from '@tanstack/vue-query'

let client: QueryClient | null = null

/** The page's one query cache: it is emptied whenever the identity or its scope changes. */
export function registerIdentityQueryClient(queryClient: QueryClient): void {
  client = queryClient
}

export async function clearIdentityQueryCache(): Promise<void> {
  const cancelled = client?.cancelQueries()
  client?.clear()
  await cancelled
}
