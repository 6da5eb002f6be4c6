import { computed, shallowRef, watch, type Ref } from 'vue'

import { isNetworkFailure } from './errors'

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
 * same: the list, which is read again after every write, tells of it.
 */
export function useCreation<Id = string>(
  { data: records, dataUpdatedAt, isFetching, refetch }: ListQuery<Id>,
  onFound: (id: Id) => void,
) {
  /** What there was before a creation of which nobody knows what became. */
  const idsBefore = shallowRef<readonly Id[]>()
  /** How old the list was then. */
  const readBefore = shallowRef(0)

  async function create<Answer>(send: () => Promise<Answer>): Promise<Answer> {
    const known = records.value?.map(({ id }) => id)
    try {
      const answer = await send()
      idsBefore.value = undefined
      return answer
    } catch (error) {
      if (isNetworkFailure(error)) idsBefore.value ??= known
      readBefore.value = dataUpdatedAt.value
      throw error
    }
  }

  watch(records, (now) => {
    const before = idsBefore.value
    const found = before && now?.find(({ id }) => !before.includes(id))
    if (!found) return
    idsBefore.value = undefined
    onFound(found.id)
  })

  /** Whoever tried again now might get a second one. */
  const isInDoubt = computed(
    () =>
      idsBefore.value !== undefined &&
      (isFetching.value || dataUpdatedAt.value === readBefore.value),
  )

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
