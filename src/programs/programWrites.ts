import { useQueryClient, type QueryClient, type QueryKey } from '@tanstack/vue-query'

import { ApiError, ExplainedError } from '@/core/errors'
import { isSameContent } from '@/core/isSame'
import { sendSurely } from '@/core/lostAnswers'
import { changeAnswer, invalidate, useWrite, type WriteFailure } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import { readForPress } from '@/core/readForPress'
import type { PlanChange } from '@/domain/planChanges'
import type { AssignedProgram, ProgramPlan } from '@/domain/program'

import { showWhile } from './foreseenWrites'
import { changeLaunched } from './launchedPlans'
import type { PlanScope } from './plans'
import { inSettingsTurn } from './settingsTurn'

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

/** The message for a failed reordering: the order may lack days or exercises added on another device. */
export const failedOrder =
  (text: string) =>
  (error: unknown): string =>
    error instanceof ApiError && error.isConflict
      ? 'Программа уже изменилась. Повторите перестановку.'
      : text

/** A template or program, with the fields that only programs have. */
export type AnyPlan = ProgramPlan &
  Partial<Pick<AssignedProgram, 'trainerComments' | 'allowClientAdHocSubstitutions'>>

/** Reads the plan from the service, not from the cache. */
export const readPlan = (queryClient: QueryClient, queryKey: QueryKey): Promise<AnyPlan | null> =>
  readForPress(queryClient, { queryKey })

type Sending<Variables, Data> =
  | { write: (variables: Variables) => Promise<Data> }
  | {
      /**
       * For requests that contain more than what was changed: the rest comes from the plan, which is read right
       * before, since another device may have changed it.
       */
      writeOver: (stored: AnyPlan, variables: Variables) => Promise<Data>
    }

interface PlanWrite<Variables, Data> {
  failure: WriteFailure
  /** The expected change, which is shown while the write is running. */
  foresee?: (variables: Variables) => PlanChange
  /** The change after a success, if it follows from the answer. */
  learn?: (variables: Variables, data?: Data) => PlanChange | undefined
  /**
   * Decides after a lost answer whether the write was done. By default, it was if applying `foresee`
   * wouldn't change the plan any more.
   */
  wasDone?: (now: AnyPlan, variables: Variables, before?: AnyPlan) => boolean
  /** Further queries to read again for a client's program. */
  listStale?: (clientId: string, variables: Variables) => QueryKey[]
}

/**
 * Writes to a plan's days and exercises, then reads the plan again. If the result isn't known in advance,
 * the mutation stays pending until the plan was read, so that screens never show the old state again.
 */
export function usePlanWrite<Variables extends OfProgram, Data>(
  { toKey, others, isLaunched }: PlanScope,
  options: PlanWrite<Variables, Data> & Sending<Variables, Data>,
) {
  const { failure, foresee, learn = foresee, wasDone, listStale = () => [] } = options
  const queryClient = useQueryClient()

  function apply(programId: string, change: PlanChange): void {
    changeAnswer<ProgramPlan>(queryClient, toKey(programId), change)
    if (isLaunched) changeLaunched(queryClient, programId, change)
  }

  async function refresh(variables: Variables): Promise<void> {
    const queryKey = toKey(variables.programId)
    const clientId = queryClient.getQueryData<Partial<AssignedProgram>>(queryKey)?.clientId
    invalidate(queryClient, [...others, ...(clientId ? listStale(clientId, variables) : [])])
    await queryClient.invalidateQueries({ queryKey })
    // `workout-launch` takes over a reloaded program. If the program wasn't reloaded, reload both.
    const isUnread = queryClient.getQueryState(queryKey)?.isInvalidated ?? true
    if (isLaunched && isUnread) invalidate(queryClient, [queryKeys.workoutLaunch.data()])
  }

  async function writeSurely(variables: Variables): Promise<Data | undefined> {
    if ('write' in options) return sendOnce(variables, options.write)
    return inSettingsTurn(async () => {
      const stored = await readPlan(queryClient, toKey(variables.programId))
      if (!stored) throw new ExplainedError('Программа не найдена. Возможно, её удалили.')
      return sendOnce(variables, () => options.writeOver(stored, variables))
    })
  }

  async function sendOnce(
    variables: Variables,
    write: (variables: Variables) => Promise<Data>,
  ): Promise<Data | undefined> {
    const queryKey = toKey(variables.programId)
    const before = queryClient.getQueryData<AnyPlan>(queryKey)
    const change = learn?.(variables)
    if (!wasDone && !change) return write(variables)
    let data: Data | undefined
    await sendSurely(
      async () => (data = await write(variables)),
      async () => {
        const now = await readPlan(queryClient, queryKey)
        if (!now) return false
        return (
          wasDone?.(now, variables, before) ??
          (change !== undefined && isSameContent(change(now), now))
        )
      },
    )
    return data
  }

  async function writeAndShow(variables: Variables): Promise<Data | undefined> {
    const { programId } = variables
    const data = await writeSurely(variables)
    // A running prefetch may return the state before the write, and would count as newer.
    if (isLaunched) {
      await queryClient.cancelQueries({
        queryKey: queryKeys.workoutLaunch.data(),
        type: 'inactive',
      })
    }
    const change = learn?.(variables, data)
    if (change) apply(programId, change)
    const isRead = refresh(variables)
    if (!change) await isRead
    return data
  }

  return useWrite({
    async write(variables: Variables) {
      try {
        return await (foresee
          ? showWhile({ programId: variables.programId, change: foresee(variables) }, () =>
              writeAndShow(variables),
            )
          : writeAndShow(variables))
      } catch (error) {
        void refresh(variables) // the write may have been done although its answer was lost
        throw error
      }
    },
    ifLost: 'looksItself',
    failure,
  })
}
