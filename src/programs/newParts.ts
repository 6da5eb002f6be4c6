import { useQueryClient } from '@tanstack/vue-query'

import { createRecord } from '@/core/newRecords'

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

  return createRecord<Input, Part, Answer>({
    listKnown: (input) => listIn(queryClient.getQueryData<AnyPlan>(toKey(input.programId)), input),
    send: (input) => send(input),
    list: async (input) => listIn(await readPlan(queryClient, toKey(input.programId)), input),
    isIt: (part, input, known = []) => isIt(part, input, known),
  })
}
