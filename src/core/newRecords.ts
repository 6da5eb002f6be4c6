import { useQueryClient, type QueryKey } from '@tanstack/vue-query'

import { createOnce, LOOK_TIME } from './lostAnswers'
import { withTimeout } from './timeout'

interface RecordOfList {
  id: string | number
}

type Known<Item> = readonly Item[] | undefined

interface NewRecord<Input, Item extends RecordOfList, Answer> {
  /** The records that exist before the creation; undefined if they are unknown. */
  listKnown: (input: Input) => Known<Item> | Promise<Known<Item>>
  send: (input: Input, known: Known<Item>) => Promise<Answer>
  /** Reads the list that will contain the new record. */
  list: (input: Input) => Promise<readonly Item[]>
  /** Whether the record has the sent content. May read what the list doesn't show. */
  isIt: (item: Item, input: Input, known: Known<Item>) => boolean | Promise<boolean>
}

/**
 * Creates a record exactly once. After a lost answer it is recognised by an unknown id and its content:
 * another device, another tab or an earlier creation may have added a record meanwhile. Resolves to the
 * answer, or only to the record's id if the answer was lost.
 */
export function createRecord<Input, Item extends RecordOfList, Answer>({
  listKnown,
  send,
  list,
  isIt,
}: NewRecord<Input, Item, Answer>): (input: Input) => Promise<Answer | Item['id']> {
  /** Answers to earlier creations, which mostly are the records' ids: the known list may lack these. */
  const answers = new Set<unknown>()

  const create = createOnce<Input, Known<Item>, Answer | Item['id']>({
    toKey: (input) => JSON.stringify(input),
    remember: listKnown,
    send,
    async find(input, known) {
      const isKnown = ({ id }: Item) => answers.has(id) || known?.some((former) => former.id === id)
      const items = (await list(input)).filter((item) => !isKnown(item))
      const matches = await Promise.all(items.map((item) => isIt(item, input, known)))
      const found = items[matches.indexOf(true)]
      if (found && !known) throw new Error('The record may be older than the creation')
      return found?.id
    },
  })

  return async (input) => {
    const answer = await create(input)
    answers.add(answer)
    return answer
  }
}

/** `createRecord` for a list that is cached as a whole, under the key that `toKey` returns. */
export function useNewRecord<Input, Item extends RecordOfList, Answer>({
  toKey,
  ...record
}: Omit<NewRecord<Input, Item, Answer>, 'listKnown'> & { toKey: (input: Input) => QueryKey }) {
  const queryClient = useQueryClient()

  return createRecord({
    ...record,
    /** Reads the list if the cached one may lack the record that was created before. */
    async listKnown(input: Input): Promise<Known<Item>> {
      const cached = queryClient.getQueryState<readonly Item[]>(toKey(input))
      const isCurrent = cached?.fetchStatus === 'idle' && !cached.isInvalidated
      if (isCurrent && cached.data) return cached.data
      const reading = withTimeout(record.list(input), LOOK_TIME, 'List not read')
      return reading.catch(() => cached?.data)
    },
  })
}
