/*
 * Generates random writes for the outbox and keeps beside them what the service should hold once
 * all are delivered. Each call of `write` either records an exercise or takes the latest intro
 * draft one step further, and updates `results` or `drafts` in the same step. The expectation thus
 * assumes that the writes are queued in the order in which they were returned, and that none is
 * dropped.
 */
import { ExerciseType } from '@/domain/exercise'
import type { AllowedSubstitution, AssignedProgram, ProgramDayEntry } from '@/domain/program'
import type { WorkoutResult } from '@/domain/workout'

import { addDays } from '../../service/dates'
import { idFor } from '../../service/ids'
import { createRandom, type Random } from '../../service/seeds/random'
import type { QueuedWrite } from './outboxPage'

interface ExpectedResult {
  exerciseEntryId: string
  recordedDate: string
  status: WorkoutResult['status']
  reps: number[]
  note: string | null
  performed: string | null
  attachments: string[]
}

interface ExpectedDraft {
  id: string
  firstName: string
  age: number | null
  isCompleted: boolean
  /** The expected exercises, in order. */
  entries: { id: string; exerciseId: string; reps: number | null }[]
}

const emptySet = {
  weight: null,
  reps: null,
  rpe: null,
  rir: null,
  durationSeconds: null,
  distanceMeters: null,
  avgHr: null,
  maxHr: null,
  holdSeconds: null,
  difficulty: null,
  feedbackModeId: null,
}

/**
 * Cardio is left out, as the sets made here hold only repetitions. A null type passes.
 */
const isRepeated = ({ exerciseTypeId }: { exerciseTypeId: number | null }): boolean =>
  exerciseTypeId !== ExerciseType.Cardio

/**
 * Shared by all tabs in this process, so no two writes get the same time. Starting a minute back
 * leaves 60,000 steps of a millisecond before the times pass the moment of loading.
 */
let captures = 0
const startedAt = Date.now() - 60_000
/** Returns a unique, increasing time for each change. */
const capture = (): string => new Date(startedAt + captures++).toISOString()

const snapshotOf = ({
  exerciseId,
  exerciseName,
  exerciseTypeId,
  exerciseTypeName,
  muscleGroups,
}: AllowedSubstitution) => {
  return { exerciseId, exerciseName, exerciseTypeId, exerciseTypeName, muscleGroups }
}

/** A tab that records random workouts and intro workouts, with the expected result. */
export class PlannedTab {
  /**
   * Keyed by exercise entry and date, so a later result for the same pair replaces the earlier
   * one.
   */
  readonly results = new Map<string, ExpectedResult>()
  readonly drafts: ExpectedDraft[] = []
  readonly #random: Random
  #count = 0

  constructor(
    private readonly tab: number,
    private readonly program: AssignedProgram,
    private readonly exerciseIds: string[],
    /** Storage keys of films, each for one result. */
    private readonly films: string[],
  ) {
    // The seed contains the tab's number, so each tab has a seed of its own.
    this.#random = createRandom(`outbox ${tab}`)
  }

  write(): QueuedWrite {
    this.#count += 1
    return this.#random.chance(0.5) ? this.#recordExercise() : this.#continueDraft()
  }

  /**
   * Unique because a write needs at most one new id, and the count goes up with each write.
   */
  #newId(): string {
    return idFor('outbox', this.tab, this.#count)
  }

  #recordExercise(): QueuedWrite {
    const random = this.#random
    const day = random.pick(this.program.trainingDays)
    // Each training day needs at least one exercise other than cardio, or there is nothing to pick
    // from.
    const entry = random.pick(day.exercises.filter(isRepeated))
    const isSkipped = random.chance(0.1)
    // Few dates, so that many results are corrected, before or after their delivery.
    const firstDate = isSkipped ? '2020-01-01' : '2021-01-01'
    // Tabs are ten days apart and add at most three, so they don't correct each other's results:
    // tab 2 uses days 20 to 23 after the first date. Skips start a year earlier, which with few
    // tabs keeps them off the dates of recorded results.
    const recordedDate = addDays(firstDate, this.tab * 10 + random.integer(0, 3))
    const key = `${entry.id}|${recordedDate}`
    const ids = { programId: this.program.id, trainingDayId: day.id, exerciseEntryId: entry.id }
    const base = { ...ids, recordedDate, isDeload: false, deloadReasonId: null }
    const path = isSkipped ? 'workout-results/skip' : 'workout-results'
    const expected: ExpectedResult = {
      exerciseEntryId: entry.id,
      recordedDate,
      status: 'Skipped',
      reps: [],
      note: null,
      performed: null,
      attachments: [],
    }
    // Corrections of the same entry and date repeat this key; a skip has another path and so
    // another key.
    const write = { path, dedupeKey: `${path}|${key}`, capturedAt: capture() }
    if (isSkipped) {
      this.results.set(key, expected)
      return { ...write, body: base }
    }
    return { ...write, ...this.#recordSets(key, expected, entry, base) }
  }

  #recordSets(key: string, expected: ExpectedResult, entry: ProgramDayEntry, base: object) {
    const random = this.#random
    const reps = Array.from({ length: random.integer(1, 4) }, () => random.integer(1, 20))
    const note = random.chance(0.5) ? `Запись ${this.#count}` : null
    const alternatives = entry.allowedSubstitutions?.filter(isRepeated) ?? []
    const alternative = random.chance(0.5) ? alternatives[0] : undefined
    // Takes the film out of the array given to the constructor, so none is attached twice. Once
    // the array is empty, results simply have no new film.
    const film = random.chance(0.3) ? this.films.pop() : undefined
    const newFilms = film ? [film] : []
    const earlier = this.results.get(key)?.attachments ?? []
    // A correction replaces the repetitions and the note but keeps earlier films. If the first
    // result had film A and the correction adds B, the body lists A and B, while only B is fresh.
    const attachments = [...earlier, ...newFilms]
    // The body's status is 1 with or without a substitution; the expected status differs.
    this.results.set(key, {
      ...expected,
      status: alternative ? 'Substituted' : 'Completed',
      reps,
      note,
      performed: alternative?.exerciseId ?? null,
      attachments,
    })
    return {
      freshMediaKeys: newFilms,
      body: {
        ...base,
        status: 1,
        sets: reps.map((reps, index) => ({ ...emptySet, setNumber: index + 1, reps })),
        note,
        attachmentKeys: attachments.map((storageKey) => ({
          storageKey,
          contentType: 'video/mp4',
          fileSize: 1000,
          setNumber: null,
        })),
        ...(alternative && {
          allowedSubstitutionId: alternative.id,
          substitutionReason: 'Занят тренажёр',
          performedExercise: snapshotOf(alternative),
        }),
      },
    }
  }

  #continueDraft(): QueuedWrite {
    const random = this.#random
    const draft = this.drafts.at(-1)
    // Only the latest draft is continued, and a completed one is never touched again.
    if (!draft || draft.isCompleted) return this.#createDraft()
    const path = `client-drafts/${draft.id}`
    // `change` is spread last, so it can replace the path and the body. The key holds action,
    // draft and entry: two changes of a draft's age share one, while updates of two exercises
    // don't.
    const write = (action: string, change: Partial<QueuedWrite>, entryId = ''): QueuedWrite => ({
      path,
      body: {},
      dedupeKey: `client-drafts:${action}:${draft.id}:${entryId}`,
      capturedAt: capture(),
      ...change,
    })
    // With exercises present, 60% of the steps go to one of them: 12% delete it and 48% update it.
    // Of the other 40%, 20% add an exercise, 14% change the age and 6% complete the draft. Without
    // exercises these three get 50%, 35% and 15%.
    const entry = draft.entries.length > 0 && random.chance(0.6) && random.pick(draft.entries)
    if (entry && random.chance(0.2)) {
      draft.entries = draft.entries.filter((other) => other !== entry)
      const entryPath = `${path}/intro/exercises/${entry.id}`
      return write('delete-entry', { method: 'DELETE', path: entryPath }, entry.id)
    }
    if (entry) {
      // `entry` is the object in `draft.entries`, so this also updates the expectation.
      entry.reps = random.integer(1, 30)
      const sets = [{ ...emptySet, id: entry.id, setNumber: 1, reps: entry.reps }]
      const entryPath = `${path}/intro/exercises/${entry.id}`
      const body = { sets, note: null }
      return write('update-entry', { method: 'PATCH', path: entryPath, body }, entry.id)
    }
    if (random.chance(0.5)) {
      // Repetitions stay null until a later step updates this exercise.
      const added = { id: this.#newId(), exerciseId: random.pick(this.exerciseIds), reps: null }
      draft.entries.push(added)
      const body = { entryId: added.id, source: 'system', exerciseId: added.exerciseId }
      return write('add-entry', { path: `${path}/intro/exercises`, body }, added.id)
    }
    if (random.chance(0.7)) {
      draft.age = random.integer(18, 70)
      return write('patch', { method: 'PATCH', body: { age: draft.age } })
    }
    // Makes the next draft step create a new draft.
    draft.isCompleted = true
    return write('complete', { path: `${path}/intro/complete` })
  }

  #createDraft(): QueuedWrite {
    const draft: ExpectedDraft = {
      id: this.#newId(),
      firstName: `Новичок ${this.#count}`,
      age: null,
      isCompleted: false,
      entries: [],
    }
    this.drafts.push(draft)
    return {
      path: 'client-drafts',
      body: { id: draft.id, firstName: draft.firstName, lastName: null },
      dedupeKey: `client-drafts:create:${draft.id}`,
      capturedAt: capture(),
    }
  }
}
