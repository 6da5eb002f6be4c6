import { computeNextTrainingDay } from './nextDay'
import type { ProgramPlan, TrainingDay } from './program'
import type { WorkoutResult } from './workout'

export interface WorkoutLaunchDay extends TrainingDay {
  lastRecordedDate: string | null
  completedExerciseCount: number
  totalExerciseCount: number
  /** True for the day that comes next. */
  isNext: boolean
}

export interface LaunchedProgram {
  id: string
  name: string
  trainingDays: WorkoutLaunchDay[]
}

export interface LaunchedDayResults {
  dayId: string
  results: WorkoutResult[]
  /** Set on this device for a day that was read again since. */
  readAt?: number
}

/** What a trainer needs to start a workout with one client. */
export interface WorkoutLaunchClient {
  clientId: string
  clientName: string
  program: LaunchedProgram
  resultsByDay: LaunchedDayResults[]
  nextDayId: string | null
  isNewRound: boolean
  lastRecordedDate: string | null
}

/** All clients with a current program. */
export interface WorkoutLaunch {
  clients: WorkoutLaunchClient[]
}

function planNextDay(card: WorkoutLaunchClient): WorkoutLaunchClient {
  const { program, resultsByDay } = card
  const { day: next, ...round } = computeNextTrainingDay(program.trainingDays, resultsByDay)
  const trainingDays = program.trainingDays.map((day) => ({ ...day, isNext: day.id === next?.id }))
  return { ...card, ...round, program: { ...program, trainingDays }, nextDayId: next?.id ?? null }
}

/** Takes over newer results of a training day, and recomputes which day comes next. */
export function putLaunchedResults(
  launch: WorkoutLaunch,
  [programId, dayId]: readonly [programId: string, dayId: string],
  news: Omit<LaunchedDayResults, 'dayId'>,
): WorkoutLaunch {
  const clients = launch.clients.map((card) => {
    if (card.program.id !== programId) return card
    const resultsByDay = card.resultsByDay.map((day) =>
      day.dayId === dayId ? { dayId, ...news } : day,
    )
    return planNextDay({ ...card, resultsByDay })
  })
  return { ...launch, clients }
}

/** Changes a program, and recomputes which day comes next. */
export function changeLaunchedProgram(
  launch: WorkoutLaunch,
  programId: string,
  change: (program: LaunchedProgram) => LaunchedProgram,
): WorkoutLaunch {
  const clients = launch.clients.map((card) => {
    if (card.program.id !== programId) return card
    const program = change(card.program)
    const resultsByDay = program.trainingDays.map(
      ({ id: dayId }) =>
        card.resultsByDay.find((day) => day.dayId === dayId) ?? { dayId, results: [] },
    )
    return planNextDay({ ...card, program, resultsByDay })
  })
  return { ...launch, clients }
}

const UNTRAINED = { lastRecordedDate: null, completedExerciseCount: 0, isNext: false }

/** Replaces the plan and keeps what only `workout-launch` contains, such as the last workout's date. */
export const replan =
  ({ name, trainingDays }: Pick<ProgramPlan, 'name' | 'trainingDays'>) =>
  (launched: LaunchedProgram): LaunchedProgram => ({
    ...launched,
    name,
    trainingDays: trainingDays.map((day) => ({
      ...UNTRAINED,
      ...launched.trainingDays.find(({ id }) => id === day.id),
      ...day,
      totalExerciseCount: day.exercises.length,
    })),
  })
