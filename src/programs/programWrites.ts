import { useMutation, useQueryClient, type QueryClient, type QueryKey } from '@tanstack/vue-query'

import { ApiError } from '@/core/errors'
import { invalidate, type WriteFailure } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { PlanChange } from '@/domain/planChanges'
import type { AssignedProgram } from '@/domain/program'
import { changeLaunchedProgram, type WorkoutLaunch } from '@/domain/workoutLaunch'

import { showWhile } from './foreseenWrites'

const { programs, workoutLaunch } = queryKeys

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

/** The answer keeps its age: it is changed here, and not read again. */
function changeAnswer<Answer>(
  queryClient: QueryClient,
  queryKey: QueryKey,
  change: (answer: Answer) => Answer,
): void {
  const updatedAt = queryClient.getQueryState(queryKey)?.dataUpdatedAt
  queryClient.setQueryData<Answer>(queryKey, (answer) => answer && change(answer), { updatedAt })
}

interface ProgramWrite<Variables, Data> {
  write: (variables: Variables) => Promise<Data>
  failure: WriteFailure
  /** What it does to the program, to be shown at once and taken back when it fails. */
  foresee?: (variables: Variables) => PlanChange
  /** What it has done to the program, to be shown once it has succeeded. */
  learn?: (variables: Variables, data: Data) => PlanChange
  /** Besides the program and the launch. */
  listStale?: (program: AssignedProgram | undefined, variables: Variables) => QueryKey[]
}

/**
 * A write to the days and exercises of a client's program, which is read again afterwards. Screens
 * never go back to what was before: where nobody but the service knows what has become of the program,
 * the write lasts until it has been read.
 */
export function useProgramWrite<Variables extends OfProgram, Data>({
  write,
  failure,
  foresee,
  learn = foresee,
  listStale = () => [],
}: ProgramWrite<Variables, Data>) {
  const queryClient = useQueryClient()
  const launchKey = workoutLaunch.data()

  function apply(programId: string, change: PlanChange): void {
    changeAnswer<AssignedProgram>(queryClient, programs.assignedDetail(programId), change)
    changeAnswer<WorkoutLaunch>(queryClient, launchKey, (launch) =>
      changeLaunchedProgram(launch, programId, change),
    )
  }

  function readAgain(variables: Variables): Promise<void> {
    const queryKey = programs.assignedDetail(variables.programId)
    const program = queryClient.getQueryData<AssignedProgram>(queryKey)
    invalidate(queryClient, [launchKey, ...listStale(program, variables)])
    return queryClient.invalidateQueries({ queryKey })
  }

  async function writeAndShow(variables: Variables): Promise<Data> {
    const { programId } = variables
    const data = await write(variables)
    if (learn) apply(programId, learn(variables, data))
    const isRead = readAgain(variables)
    if (!learn) await isRead
    return data
  }

  return useMutation({
    mutationFn: (variables: Variables) =>
      foresee
        ? showWhile(variables.programId, foresee(variables), () => writeAndShow(variables))
        : writeAndShow(variables),
    onSettled(_data, error, variables) {
      // The answer may have been lost, and not the work.
      if (error) void readAgain(variables)
    },
    meta: { failure },
  })
}
