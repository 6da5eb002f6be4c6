import { unref, type MaybeRef } from 'vue'

import { isOutdated, type Answer } from '@/core/outdated'

interface TellingQuery<Data> extends Answer {
  data: MaybeRef<Data | undefined>
  isError: MaybeRef<boolean>
}

/**
 * The state text of a folded row: from the query's data, or an error; empty while loading. As in a `QueryView`,
 * an outdated empty list doesn't count.
 */
export function tellState<Data>(query: TellingQuery<Data>, tell: (data: Data) => string): string {
  const data = unref(query.data)
  const isDoubtful = unref(query.isError) || isOutdated(query)
  const isEmpty = Array.isArray(data) && data.length === 0
  if (data !== undefined && !(isEmpty && isDoubtful)) return tell(data)
  return unref(query.isError) || unref(query.isPaused) ? 'Не удалось загрузить' : ''
}
