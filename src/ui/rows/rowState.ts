import { unref, type MaybeRef } from 'vue'

interface TellingQuery<Data> {
  data: MaybeRef<Data | undefined>
  isError: MaybeRef<boolean>
  /** Waits for a connection. */
  isPaused: MaybeRef<boolean>
}

/** What a folded row says of its query, before anybody has unfolded it. */
export function tellState<Data>(query: TellingQuery<Data>, tell: (data: Data) => string): string {
  const data = unref(query.data)
  if (data !== undefined) return tell(data)
  return unref(query.isError) || unref(query.isPaused) ? 'Не удалось загрузить' : ''
}
