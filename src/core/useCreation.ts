import { computed, shallowRef, watch, type Ref } from 'vue'

import { isOffline } from './connectivity'
import { isNetworkFailure } from './errors'
import { showApiErrorToast, takeBackErrorToast } from './errorToast'
import { LOOK_TIME } from './lostAnswers'
import { withTimeout } from './timeout'

export interface ListQuery<Id> {
  data: Readonly<Ref<readonly { id: Id }[] | undefined>>
  dataUpdatedAt: Readonly<Ref<number>>
  isFetching: Readonly<Ref<boolean>>
  refetch: () => Promise<unknown>
}

/** Between two tries to read the list. */
const PAUSE = 3000

/**
 * Runs creations of records that a list shows. One whose answer was lost may have been done all the
 * same: the list tells of it. Nobody hears of a failure before that, unless the list is silent for
 * long; what it shows later is handed over as found. `failure` is null where a write around it tells.
 */
export function useCreation<Id = string>(
  { data: records, dataUpdatedAt, isFetching, refetch }: ListQuery<Id>,
  onFound: (id: Id) => void,
  failure?: string | null,
) {
  /** What there was before a creation of which nobody knows what became. */
  const idsBefore = shallowRef<readonly Id[]>()
  /** How old the list was then. */
  const readBefore = shallowRef(0)
  let lastError: unknown
  /** Gets what the list tells, as long as a creation waits for it. */
  let settle: ((id?: Id) => void) | undefined

  async function askList(): Promise<Id | undefined> {
    const found = new Promise<Id | undefined>((resolve) => (settle = resolve))
    if (!isFetching.value) void refetch()
    try {
      return await withTimeout(found, LOOK_TIME, 'Still looking')
    } catch {
      return undefined
    } finally {
      settle = undefined
    }
  }

  /** Gives the id alone when the answer was lost. */
  async function create<Answer>(send: () => Promise<Answer>): Promise<Answer | Id> {
    const known = records.value?.map(({ id }) => id)
    try {
      const answer = await send()
      idsBefore.value = undefined
      return answer
    } catch (error) {
      const isLost = isNetworkFailure(error)
      if (isLost) idsBefore.value ??= known
      readBefore.value = dataUpdatedAt.value
      const id = isLost && idsBefore.value && !isOffline() ? await askList() : undefined
      if (id !== undefined) return id
      lastError = error
      if (failure !== null) showApiErrorToast(error, failure)
      throw error
    }
  }

  /** Whoever tried again now might get a second one. */
  const isInDoubt = computed(
    () =>
      idsBefore.value !== undefined &&
      (isFetching.value || dataUpdatedAt.value === readBefore.value),
  )

  watch([records, isInDoubt], ([now, isStillInDoubt]) => {
    const before = idsBefore.value
    const found = before && now?.find(({ id }) => !before.includes(id))
    if (found) {
      idsBefore.value = undefined
      if (settle) return settle(found.id)
      takeBackErrorToast(lastError)
      onFound(found.id)
    } else if (!isStillInDoubt) settle?.()
  })

  // Nobody can go on without the list, so it is asked for until it answers.
  watch(
    () => isInDoubt.value && !isFetching.value,
    (hasFailed, _, onCleanup) => {
      if (!hasFailed) return
      const timer = setTimeout(refetch, PAUSE)
      onCleanup(() => clearTimeout(timer))
    },
  )
  return { create, isInDoubt }
}
