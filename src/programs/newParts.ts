import { useQueryClient } from '@tanstack/vue-query'

import { createOnce } from '@/core/lostAnswers'
import type { ProgramPlan } from '@/domain/program'

import type { PlanScope } from './plans'
import type { OfProgram } from './programWrites'

interface NewPart<Input, Part, Answer> {
  send: (input: Input) => Promise<Answer>
  /** Where it will stand. */
  listParts: (plan: ProgramPlan, input: Input) => readonly Part[] | undefined
  isIt: (part: Part, input: Input, known: readonly Part[]) => boolean
}

/**
 * Adds something to a plan. When the answer is lost, the plan tells whether the work was done, and
 * gives the id.
 */
export function useNewPart<Input extends OfProgram, Part extends { id: string }, Answer>(
  { toKey }: PlanScope,
  { send, listParts, isIt }: NewPart<Input, Part, Answer>,
): (input: Input) => Promise<Answer | string> {
  const queryClient = useQueryClient()

  function listKnown(input: Input): readonly Part[] {
    const plan = queryClient.getQueryData<ProgramPlan>(toKey(input.programId))
    return (plan && listParts(plan, input)) ?? []
  }

  return createOnce<Input, readonly Part[], Answer | string>({
    toKey: (input) => JSON.stringify(input),
    remember: listKnown,
    send,
    async find(input, known) {
      const queryKey = toKey(input.programId)
      await queryClient.refetchQueries({ queryKey, exact: true }, { throwOnError: true })
      const isNew = ({ id }: Part) => !known.some((former) => former.id === id)
      return listKnown(input).find((part) => isNew(part) && isIt(part, input, known))?.id
    },
  })
}
