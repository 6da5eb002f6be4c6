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

/** Milliseconds between two tries to read the list. */
const PAUSE = 3000

/**
 * Creates records that a list contains. After a lost answer, the list is read: a failure is shown only if
 * the record isn't there, or if the list can't be read in time. A record that appears in the list later is
 * passed to `onFound`. `failure` is null if a surrounding mutation shows the toast.
 */
export function useCreation<Id = string>(
  { data: records, dataUpdatedAt, isFetching, refetch }: ListQuery<Id>,
  onFound: (id: Id) => void,
  failure?: string | null,
) {
  /** The list's ids before a creation with an unknown outcome. */
  const idsBefore = shallowRef<readonly Id[]>()
  /** `dataUpdatedAt` of the list when the last creation failed. */
  const readBefore = shallowRef(0)
  let lastError: unknown
  /** Resolves the creation that waits for the list. */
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

  /** Resolves to the answer, or only to the record's id if the answer was lost. */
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

  /** True while another try could create a duplicate. */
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

  // The form stays locked until the list was read, so failed reads are repeated.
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
