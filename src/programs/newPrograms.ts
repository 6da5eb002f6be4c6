import type { QueryKey } from '@tanstack/vue-query'

import { isSame } from '@/core/isSame'
import { useNewRecord } from '@/core/newRecords'
import { queryKeys } from '@/core/queryKeys'
import {
  splitIdFromName,
  type Mesocycle,
  type ProgramPlan,
  type ProgramSummary,
  type TrainingSplit,
} from '@/domain/program'

import { programsApi } from './api'
import { selfProgramsApi } from './selfProgramsApi'

/** What may be entered for a new program. */
interface Entered {
  startDate: string
  weeks: number | null
  name?: string
  splitId?: TrainingSplit
}

/** A list of programs. */
interface Place<Input> {
  toKey: (input: Input) => QueryKey
  list: (input: Input) => Promise<readonly Pick<ProgramSummary, 'id' | 'startDate'>[]>
  read: (id: string) => Promise<Mesocycle | null>
}

interface NewProgram<Input, Answer> {
  send: (input: Input) => Promise<Answer>
  /** Reads the program or template whose days are copied. */
  readOriginal?: (input: Input) => Promise<ProgramPlan | null>
}

/** What every copy keeps of a plan's days. */
export const outline = (plan: Pick<ProgramPlan, 'trainingDays'> | null) =>
  plan?.trainingDays.map(({ name, exercises }) => [
    name,
    exercises.map(({ exerciseName, prescription: { sets, repsMin, repsMax } }) => [
      exerciseName,
      sets,
      repsMin,
      repsMax,
    ]),
  ])

const createHook =
  <PlaceInput>({ toKey, list, read }: Place<PlaceInput>) =>
  <Input extends Entered & PlaceInput, Answer>({ send, readOriginal }: NewProgram<Input, Answer>) =>
    useNewRecord({
      send: (input: Input) => send(input),
      toKey,
      list,
      async isIt({ id, startDate }, input) {
        if (startDate !== input.startDate) return false
        const [program, original] = await Promise.all([read(id), readOriginal?.(input)])
        if (!program) return false
        const { name = program.name, splitId, weeks } = input
        return (
          program.name === name &&
          (!splitId || splitId === splitIdFromName(program.split)) &&
          (weeks === null || weeks === program.duration.weeks) &&
          (original === undefined || isSame(outline(program), outline(original)))
        )
      },
    })

/** Creates a client's program exactly once. */
export const useNewClientProgram = createHook<{ clientId: string }>({
  toKey: ({ clientId }) => queryKeys.programs.assigned(clientId),
  list: ({ clientId }) => programsApi.getForClient(clientId),
  read: (id) => programsApi.getById(id),
})

/** Creates an own program of the trainer exactly once: a second one would complete the first. */
export const useNewSelfProgram = createHook<object>({
  toKey: () => queryKeys.selfTraining.history(),
  list: () => selfProgramsApi.getHistory(),
  read: (id) => selfProgramsApi.getById(id),
})
