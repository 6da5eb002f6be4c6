import { type DayType, type DecidedDayType, decideDayType } from '@/domain/dayType'

import { weekdayOf } from '../dates'
import { scheduleOn } from '../programs/pastPlans'
import type { ProgramRow, Schedule } from '../programs/plan'
import { athleteIdOf, programs } from '../programs/programs'
import { resultsOfAthlete } from '../workouts/results'
import { isDone } from '../workouts/sessions'

/** Decides for past and future dates whether they are training days. */
export class DayTypes {
  readonly #workoutDates: ReadonlySet<string>
  /** Newest first: a date belongs to the newest program that had begun by then. */
  readonly #programs: ProgramRow[]

  constructor(
    history: { programs: readonly ProgramRow[]; workoutDates: Iterable<string> },
    /** Completed programs have no planned days from this date on. The default treats all days as past. */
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
      program: this.#scheduleOn(date),
      weekday: weekdayOf(date),
    })
  }

  #scheduleOn(date: string): Schedule | null {
    const program = this.#programs.find(({ duration }) => duration.startDate <= date)
    if (!program || program.duration.endDate < date) return null
    const isPlanned = program.status === 'Active' || date < this.today
    return isPlanned ? scheduleOn(program, date) : null
  }
}
