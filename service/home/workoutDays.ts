import type { WorkoutMark } from '@/domain/clientHome'

import { wasAwayOn, type Absent } from '../clients/absences'
import { addDays, weekdayOf } from '../dates'
import { clients } from '../people'
import { scheduleOn } from '../programs/pastPlans'
import type { ProgramRow } from '../programs/plan'
import { programs } from '../programs/programs'
import { resultsOfAthlete } from '../workouts/results'
import { isDone } from '../workouts/sessions'

const LONGEST_STREAK_DAYS = 365
const LONGEST_GAP_DAYS = 7

/** A client's days with workouts, and those with missed ones. */
export class WorkoutDays {
  readonly #client: Absent
  readonly #done: Set<string>
  /** Newest first: a date belongs to the newest program that had begun by then. */
  readonly #programs: ProgramRow[]

  constructor(
    clientId: string,
    private readonly today: string,
  ) {
    this.#client = clients.get(clientId) ?? {}
    const results = resultsOfAthlete(clientId, addDays(today, -LONGEST_STREAK_DAYS), today)
    this.#done = new Set(results.filter(isDone).map(({ recordedDate }) => recordedDate))
    this.#programs = programs
      .filter((program) => program.clientId === clientId && program.status !== 'Draft')
      .sort((a, b) => b.duration.startDate.localeCompare(a.duration.startDate))
  }

  mark(date: string): WorkoutMark {
    if (this.#done.has(date)) return true
    const program = this.#programs.find(({ duration }) => duration.startDate <= date)
    if (!program || date >= this.today || date > program.duration.endDate) return null
    if (wasAwayOn(this.#client, date)) return null
    const weekday = weekdayOf(date)
    const { trainingDays } = scheduleOn(program, date)
    return trainingDays.some(({ dayOfWeek }) => dayOfWeek === weekday) ? false : null
  }

  /** This week's marks, from Monday to Sunday. */
  week(): WorkoutMark[] {
    const monday = addDays(this.today, -((weekdayOf(this.today) + 6) % 7))
    return [0, 1, 2, 3, 4, 5, 6].map((day) => this.mark(addDays(monday, day)))
  }

  /** The number of workouts since the last missed one or the last week without workouts. */
  streak(): number {
    let count = 0
    let gap = 0
    for (let day = this.today; gap <= LONGEST_GAP_DAYS; day = addDays(day, -1)) {
      const mark = this.mark(day)
      if (mark === false) break
      if (mark) count++
      if (mark) gap = 1
      else if (!wasAwayOn(this.#client, day)) gap++
    }
    return count
  }
}
