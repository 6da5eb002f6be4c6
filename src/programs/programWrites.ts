import {
  replaceEqualDeep,
  useMutation,
  useQueryClient,
  type QueryClient,
  type QueryKey,
} from '@tanstack/vue-query'

import { ApiError } from '@/core/errors'
import { sendSurely } from '@/core/lostAnswers'
import { changeAnswer, invalidate, type WriteFailure } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { PlanChange } from '@/domain/planChanges'
import type { AssignedProgram, ProgramPlan } from '@/domain/program'
import { changeLaunchedProgram, type WorkoutLaunch } from '@/domain/workoutLaunch'

import { showWhile } from './foreseenWrites'
import type { PlanScope } from './plans'

export interface OfProgram {
  programId: string
}

export interface OfDay extends OfProgram {
  dayId: string
}

export interface OfEntry extends OfDay {
  entryId: string
}

export interface OfSubstitution extends OfEntry {
  substitutionId: string
}

/** The order that was sent may be that of other days or exercises than there are now. */
export const failedOrder =
  (text: string) =>
  (error: unknown): string =>
    error instanceof ApiError && error.isConflict
      ? 'Программа уже изменилась. Повторите перестановку.'
      : text

/** A template, or a program with what only those have. */
export type AnyPlan = ProgramPlan &
  Partial<Pick<AssignedProgram, 'trainerComments' | 'allowClientAdHocSubstitutions'>>

/** As the service has it now. */
export async function readPlan(
  queryClient: QueryClient,
  queryKey: QueryKey,
): Promise<AnyPlan | null> {
  await queryClient.refetchQueries({ queryKey, exact: true }, { throwOnError: true })
  return queryClient.getQueryData<AnyPlan>(queryKey) ?? null
}

interface PlanWrite<Variables, Data> {
  write: (variables: Variables) => Promise<Data>
  failure: WriteFailure
  /** What it does to the plan, to be shown at once and taken back when it fails. */
  foresee?: (variables: Variables) => PlanChange
  /** What it has done to the plan, if that is known, to be shown once it has succeeded. */
  learn?: (variables: Variables, data?: Data) => PlanChange | undefined
  /**
   * When an answer is lost, the plan tells whether the work was done. Without this, that is so when the
   * known change would change nothing any more.
   */
  wasDone?: (now: AnyPlan, variables: Variables, before?: AnyPlan) => boolean
  /** What else tells of it, for a program that has a client. */
  listStale?: (clientId: string, variables: Variables) => QueryKey[]
}

/**
 * A write to the days and exercises of a program or template, which is read again afterwards. Screens
 * never go back to what was before: where nobody but the service knows what has become of the plan,
 * the write lasts until it has been read.
 */
export function usePlanWrite<Variables extends OfProgram, Data>(
  { toKey, others, isLaunched }: PlanScope,
  {
    write,
    failure,
    foresee,
    learn = foresee,
    wasDone,
    listStale = () => [],
  }: PlanWrite<Variables, Data>,
) {
  const queryClient = useQueryClient()

  function apply(programId: string, change: PlanChange): void {
    changeAnswer<ProgramPlan>(queryClient, toKey(programId), change)
    if (!isLaunched) return
    changeAnswer<WorkoutLaunch>(queryClient, queryKeys.workoutLaunch.data(), (launch) =>
      changeLaunchedProgram(launch, programId, change),
    )
  }

  function readAgain(variables: Variables): Promise<void> {
    const queryKey = toKey(variables.programId)
    const clientId = queryClient.getQueryData<Partial<AssignedProgram>>(queryKey)?.clientId
    invalidate(queryClient, [...others, ...(clientId ? listStale(clientId, variables) : [])])
    return queryClient.invalidateQueries({ queryKey })
  }

  async function writeSurely(variables: Variables): Promise<Data | undefined> {
    const queryKey = toKey(variables.programId)
    const before = queryClient.getQueryData<AnyPlan>(queryKey)
    const change = learn?.(variables)
    if (!wasDone && !change) return write(variables)
    let data: Data | undefined
    await sendSurely(
      async () => (data = await write(variables)),
      () => readPlan(queryClient, queryKey),
      (now) =>
        wasDone?.(now, variables, before) ??
        (change !== undefined && replaceEqualDeep(now, change(now)) === now),
    )
    return data
  }

  async function writeAndShow(variables: Variables): Promise<Data | undefined> {
    const { programId } = variables
    const data = await writeSurely(variables)
    // What is being read ahead may still be the old state, and would pass for the newest.
    if (isLaunched) {
      await queryClient.cancelQueries({
        queryKey: queryKeys.workoutLaunch.data(),
        type: 'inactive',
      })
    }
    const change = learn?.(variables, data)
    if (change) apply(programId, change)
    const isRead = readAgain(variables)
    if (!change) await isRead
    return data
  }

  return useMutation({
    mutationFn: (variables: Variables) =>
      foresee
        ? showWhile({ programId: variables.programId, change: foresee(variables) }, () =>
            writeAndShow(variables),
          )
        : writeAndShow(variables),
    onSettled(_data, error, variables) {
      // The answer may have been lost, and not the work.
      if (error) void readAgain(variables)
    },
    meta: { failure },
  })
}
