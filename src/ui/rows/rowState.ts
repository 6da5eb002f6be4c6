import { unref, type MaybeRef } from 'vue'

interface TellingQuery<Data> {
  data: MaybeRef<Data | undefined>
  isError: MaybeRef<boolean>
  /** Whether the request is waiting for a connection. */
  isPaused: MaybeRef<boolean>
}

/** The state text of a folded row: from the query's data, or an error; empty while loading. */
export function tellState<Data>(query: TellingQuery<Data>, tell: (data: Data) => string): string {
  const data = unref(query.data)
  if (data !== undefined) return tell(data)
  return unref(query.isError) || unref(query.isPaused) ? 'Не удалось загрузить' : ''
}
