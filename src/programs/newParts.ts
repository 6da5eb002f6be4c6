import { useQueryClient } from '@tanstack/vue-query'

import { createOnce } from '@/core/lostAnswers'

import type { PlanScope } from './plans'
import { readPlan, type AnyPlan, type OfProgram } from './programWrites'

interface NewPart<Input, Part, Answer> {
  send: (input: Input) => Promise<Answer>
  /** The list that will contain the new part. */
  listParts: (plan: AnyPlan, input: Input) => readonly Part[] | undefined
  isIt: (part: Part, input: Input, known: readonly Part[]) => boolean
}

/** Adds a part to a plan. After a lost answer, the plan is read to find the new part and its id. */
export function useNewPart<Input extends OfProgram, Part extends { id: string }, Answer>(
  { toKey }: PlanScope,
  { send, listParts, isIt }: NewPart<Input, Part, Answer>,
): (input: Input) => Promise<Answer | string> {
  const queryClient = useQueryClient()

  const listIn = (plan: AnyPlan | null | undefined, input: Input): readonly Part[] =>
    (plan && listParts(plan, input)) ?? []

  return createOnce<Input, readonly Part[], Answer | string>({
    toKey: (input) => JSON.stringify(input),
    remember: (input) => listIn(queryClient.getQueryData<AnyPlan>(toKey(input.programId)), input),
    send,
    async find(input, known) {
      const parts = listIn(await readPlan(queryClient, toKey(input.programId)), input)
      const isNew = ({ id }: Part) => !known.some((former) => former.id === id)
      return parts.find((part) => isNew(part) && isIt(part, input, known))?.id
    },
  })
}
