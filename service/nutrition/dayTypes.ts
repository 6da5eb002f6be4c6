import { type DayType, type DecidedDayType, decideDayType } from '@/domain/dayType'

import { weekdayOf } from '../dates'
import type { ProgramRow } from '../programs/plan'
import { athleteIdOf, programs } from '../programs/programs'
import { resultsOfAthlete } from '../workouts/results'
import { isDone } from '../workouts/sessions'

/** Tells somebody's training days from the days of rest, also ahead. */
export class DayTypes {
  readonly #workoutDates: ReadonlySet<string>
  /** The latest first: a new program takes the place of the one before. */
  readonly #programs: ProgramRow[]

  constructor(
    history: { programs: readonly ProgramRow[]; workoutDates: Iterable<string> },
    /** Completed programs plan nothing from then on; without it all days are past. */
    private readonly today = '9999-12-31',
  ) {
    this.#workoutDates = new Set(history.workoutDates)
    this.#programs = history.programs
      .filter(({ status }) => status !== 'Draft')
      .sort((a, b) => b.duration.startDate.localeCompare(a.duration.startDate))
  }

  static of(athleteId: string, today: string, from: string, to = from): DayTypes {
    const done = resultsOfAthlete(athleteId, from, to).filter(isDone)
    const history = {
      programs: programs.filter((program) => athleteIdOf(program) === athleteId),
      workoutDates: done.map(({ recordedDate }) => recordedDate),
    }
    return new DayTypes(history, today)
  }

  on(date: string, chosen: DayType | null): DecidedDayType {
    return decideDayType({
      chosen,
      hasWorkout: this.#workoutDates.has(date),
      program: this.#programOn(date),
      weekday: weekdayOf(date),
    })
  }

  #programOn(date: string): ProgramRow | null {
    const program = this.#programs.find(({ duration }) => duration.startDate <= date)
    if (!program || program.duration.endDate < date) return null
    return program.status === 'Active' || date < this.today ? program : null
  }
}
