/*
 * Builds the writes that change what is already stored for a workout: its deload, a video of a
 * result and the feedback on a result. Each hands useWrite the request to send and the keys that
 * it makes stale. The deload and feedback writes also patch the query cache in whenDone, and their
 * wasDone compares what was wanted with what a read returns. Removing a video has neither step and
 * asks to be sent again if lost.
 */
import { partialMatchKey, useQueryClient, type QueryKey } from '@tanstack/vue-query'

import { useWrite } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import { persistQueryByKey } from '@/core/queryPersistence'
import { readForPress } from '@/core/readForPress'
import type { AssignedProgram, WorkoutDeload } from '@/domain/program'
import { isGiven, type WorkoutDaySummary, type WorkoutFeedback } from '@/domain/workout'

import { clientWorkoutsApi, workoutsApi } from './api'
import { renewLaunchedResult } from './launchedResults'
import type { WorkoutScope } from './scope'

type Session = Pick<WorkoutDeload, 'trainingDayId' | 'recordedDate'>

interface OfProgram {
  programId: string
}

/**
 * The reason is left out of the comparison, so a deload stored with another reason still counts as
 * the same one.
 */
const isOf = (session: Session, deload: Session): boolean =>
  deload.trainingDayId === session.trainingDayId && deload.recordedDate === session.recordedDate

/** Turns a workout's deload on and off. Not queued: without a connection it fails with a message. */
export function useDeload(scope: WorkoutScope) {
  const queryClient = useQueryClient()
  const api = workoutsApi(scope)

  // Asks the API instead of the cache, which may not show what the service has stored. Undefined
  // means that no deload has this day and date; a failed request rejects.
  async function findDeload(session: Session & OfProgram): Promise<WorkoutDeload | undefined> {
    const deloads = await api.getDeloads(session.programId)
    return deloads.find((deload) => isOf(session, deload))
  }

  /** Updates the cached program before it is reloaded, since the weights on screen depend on it. */
  async function setDeloads(programId: string, session: Session, now: WorkoutDeload[]) {
    const queryKey = scope.keys.program(programId)
    queryClient.setQueryData<AssignedProgram>(queryKey, (program) => {
      // Returning undefined leaves the cache as it is, so a program that isn't loaded doesn't get
      // an entry made of deloads alone.
      if (!program) return undefined
      // The session's own entry is dropped first, so starting twice replaces it. With 1 April and
      // 1 May stored, starting 1 May again leaves two entries, and ending it leaves one.
      const others = (program.workoutDeloads ?? []).filter((deload) => !isOf(session, deload))
      return { ...program, workoutDeloads: [...others, ...now] }
    })
    await persistQueryByKey(queryKey, queryClient)
  }

  const listStale = ({ programId }: OfProgram) => [scope.keys.program(programId)]
  return {
    start: useWrite({
      write: ({ programId, ...deload }: WorkoutDeload & OfProgram) =>
        api.startDeload(programId, deload),
      // The reason must match too: with 1 stored and 3 wanted this is false, as it is when no
      // deload is found.
      wasDone: async (wanted) => (await findDeload(wanted))?.reasonId === wanted.reasonId,
      whenDone: ({ programId, ...deload }) => setDeloads(programId, deload, [deload]),
      listStale,
      failure: 'Не удалось включить разгрузочную тренировку',
    }),
    end: useWrite({
      write: ({ programId, ...session }: Session & OfProgram) => api.endDeload(programId, session),
      wasDone: async (session) => (await findDeload(session)) === undefined,
      whenDone: ({ programId, ...session }) => setDeloads(programId, session, []),
      listStale,
      failure: 'Не удалось отменить разгрузочную тренировку',
    }),
  }
}

interface StoredVideo extends OfProgram {
  trainingDayId: string
  resultId: string
  attachmentId: string
}

export const useRemoveVideo = (scope: WorkoutScope) =>
  useWrite({
    write: ({ resultId, attachmentId }: StoredVideo) =>
      workoutsApi(scope).removeVideo(resultId, attachmentId),
    ifLost: 'sendAgain',
    listStale: ({ programId, trainingDayId }) => [
      scope.keys.dayResults(programId, trainingDayId),
      scope.keys.daySummaries(programId, trainingDayId),
    ],
    failure: 'Не удалось удалить видео',
  })

interface Answer extends WorkoutFeedback {
  resultId: string
}

const withAnswer = (summary: WorkoutDaySummary, { resultId, text, mediaUrls }: Answer) => ({
  ...summary,
  exercises: summary.exercises.map((exercise) => {
    if (exercise.workoutResultId !== resultId) return exercise
    // Only the service knows the URLs of new media; the next reload brings them.
    const kept = mediaUrls ? [] : exercise.feedback?.mediaUrls
    // An answer without mediaUrls keeps the former list. An empty list is truthy, so it counts as
    // given.
    return { ...exercise, feedback: { text, mediaUrls: kept } }
  }),
})

type Summary = WorkoutDaySummary | null | undefined

/** Saves the trainer's feedback on a result. */
export function useAnswerResult() {
  const queryClient = useQueryClient()
  const { selfTraining, workouts } = queryKeys
  const ofClients = [...workouts.all(), 'day-summary']
  const own = [...selfTraining.all(), 'summary']
  const summaries = {
    // The two keys match as prefixes, so a summary is found whatever follows them in its own key.
    predicate: ({ queryKey }: { queryKey: QueryKey }) =>
      [ofClients, own].some((key) => partialMatchKey(queryKey, key)),
  }
  const findResult = (summary: Summary, resultId: string) =>
    summary?.exercises.find(({ workoutResultId }) => workoutResultId === resultId)

  return useWrite({
    write: ({ resultId, ...feedback }: Answer) =>
      clientWorkoutsApi.answerResult(resultId, feedback),
    async wasDone({ resultId, ...feedback }) {
      const known = queryClient.getQueriesData<Summary>(summaries)
      // The answer has the result's id but not its day, so the query to read is found through the
      // cached summary that holds the result. The key is empty when none does.
      const [queryKey = []] = known.find(([, summary]) => findResult(summary, resultId)) ?? []
      const summary = await readForPress<Summary>(queryClient, { queryKey })
      return isGiven(feedback, findResult(summary, resultId)?.feedback)
    },
    whenDone(answer) {
      // Patches each matching summary in the cache; null and undefined pass through unchanged.
      queryClient.setQueriesData<Summary>(
        summaries,
        (summary) => summary && withAnswer(summary, answer),
      )
      renewLaunchedResult(queryClient, answer.resultId)
    },
    // workouts.all() is a prefix of the clients' summary key, which therefore isn't listed
    // separately.
    listStale: () => [workouts.all(), own, [...selfTraining.all(), 'workouts']],
  })
}
