/*
 * Reworks the latest stored session of four seeded athletes so that attachments, a substitution, a
 * deload and a fully skipped workout occur in the data. Each step reads rows through latestSession
 * and writes back through results.update, so the ordinary sessions must be stored before
 * seedRareSessions runs. The deload also goes into the program, which keeps its own list of them.
 */
import { DeloadReason } from '@/domain/workout'

import { idFor } from '../../ids'
import type { PlannedExercise } from '../../programs/plan'
import { programs } from '../../programs/programs'
import { clientId } from '../../seeds/person'
import { results, resultsOfAthlete } from '../results'
import { isDone, type ResultRow } from '../sessions'

/**
 * The last row decides the date, so this relies on resultsOfAthlete returning rows in order of
 * date. Without any rows the result is empty, and the callers then change nothing.
 */
function latestSession(key: string, today: string): ResultRow[] {
  const recorded = resultsOfAthlete(clientId(key), '', today)
  const last = recorded.at(-1)
  return recorded.filter(({ recordedDate }) => recordedDate === last?.recordedDate)
}

const plannedFor = ({ programId, exerciseEntryId }: ResultRow): PlannedExercise | undefined =>
  programs
    .get(programId)
    ?.trainingDays.flatMap(({ exercises }) => exercises)
    .find(({ id }) => id === exerciseEntryId)

/** Adds videos to the last set of one exercise, and to another exercise as a whole. */
function film(recorded: readonly ResultRow[]): void {
  // Skipped exercises are passed over, since they have no sets that could be filmed.
  const [first, second] = recorded.filter(isDone)
  const add = (result: ResultRow | undefined, storageKey: string, setNumber: number | null) => {
    if (!result) return
    const id = idFor('attachment', result.id)
    results.update(result.id, { attachments: [{ id, storageKey, setNumber }] })
  }
  add(first, 'videos/squat.mp4', first?.sets.at(-1)?.setNumber ?? null)
  add(second, 'videos/raise.mp4', null)
}

/**
 * Stops at the first done exercise whose plan offers an alternative. If none does, the session
 * stays as it was.
 */
function replaceOne(recorded: readonly ResultRow[]): void {
  for (const result of recorded.filter(isDone)) {
    const exerciseId = plannedFor(result)?.alternatives[0]?.exerciseId
    if (!exerciseId) continue
    const substitutionReason = 'Тренажёр был занят'
    results.update(result.id, { exerciseId, substitutionReason, status: 'Substituted' })
    return
  }
}

/**
 * A session that already is a deload is left alone, so its day isn't listed twice in the program.
 */
function trainLightly([first, ...others]: readonly ResultRow[]): void {
  const program = programs.get(first?.programId ?? '')
  if (!first || !program || first.isDeload) return
  const deloadReasonId = DeloadReason.Fatigue
  for (const { id } of [first, ...others]) results.update(id, { isDeload: true, deloadReasonId })
  const { trainingDayId, recordedDate } = first
  const deload = { trainingDayId, recordedDate, reasonId: deloadReasonId }
  programs.update(program.id, { workoutDeloads: [...program.workoutDeloads, deload] })
}

function skipAll(recorded: readonly ResultRow[]): void {
  for (const result of recorded) {
    // Nothing was done, so a replacement chosen earlier gives way to the planned exercise, if the
    // plan still has it.
    results.update(result.id, {
      exerciseId: plannedFor(result)?.exerciseId ?? result.exerciseId,
      status: 'Skipped',
      sets: [],
      note: 'Потянул спину утром, решил не рисковать',
    })
  }
}

/** Sessions with states that the other seeds seldom produce. */
export function seedRareSessions(today: string): void {
  film(latestSession('dmitry', today))
  replaceOne(latestSession('olga', today))
  trainLightly(latestSession('yulia', today))
  skipAll(latestSession('maksim', today))
}
