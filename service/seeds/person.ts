import { idFor } from '../ids'

export type Rhythm = 'daily' | 'weekly' | 'biweekly' | 'monthly'

/** A client, or a trainer who trains too, as the seeds tell of them; days are counted back from today. */
export interface Person {
  /** Names this person in the seeds, and in the e-mail address. */
  key: string
  firstName: string
  lastName?: string
  statusId: 1 | 2 | 3 | 4 | 5
  goalId: 1 | 2 | 3 | 4
  levelId: 1 | 2 | 3
  age?: number
  height?: number
  startWeight?: number
  /** Days since this person came to Palvano. */
  joined: number
  telegram?: true
  contraindications?: string[]
  tags?: string[]
  note?: string
  timeZone?: string
  isDemo?: true
  isTrainer?: true
  /** May not read nutrition facts from photos of labels. */
  withoutScanner?: true
  /** Came from an intro workout. */
  hadIntro?: true
  /** Most have no picture. */
  portrait?: 'longHair' | 'shortHair'
  /** Share of what was agreed that this person does; without it nothing was ever recorded. */
  diligence?: number
  /** Kilograms a week, signed. */
  weightChange?: number
  /** Has slept badly for two weeks. */
  isWornOut?: true
  /** Illness or holidays: nothing recorded from the first day up to the second. */
  breaks?: [from: number, to: number][]
  /** Nothing recorded since then. */
  stopped?: number
  /** Also takes photos in the poses that her own trainer has named. */
  sendsCloseUps?: true
  steps?: { target: number; comment?: string }
  calories?: number
  hasTrainingDayMacros?: true
  checkIns?: Rhythm
  /** A second template, beside the first. */
  alsoChecksIn?: Rhythm
  /** Days until the next check-in is due; else left to chance. */
  nextCheckIn?: number
}

/** The same person some days after the seeds were made. */
export function later(person: Person, days: number): Person {
  const { joined, stopped, breaks = [] } = person
  return {
    ...person,
    joined: joined + days,
    stopped: stopped === undefined ? undefined : stopped + days,
    breaks: breaks.map(([from, to]) => [from + days, to + days]),
  }
}

/** Each demo client has a key of its own, but they are all the same person. */
export const characterOf = (key: string): string => key.replace(/-.*/, '')

export const clientId = (key: string): string => idFor('client', key)
export const trainerId = (key: 'marina' | 'timur'): string => idFor('trainer', key)

/** By which this person's meals are found. */
export const personId = ({ key, isTrainer }: Person): string =>
  idFor(isTrainer ? 'trainer' : 'client', key)

/** Whether this person recorded anything at all `daysAgo` days ago. */
export function wasThere(person: Person, daysAgo: number): boolean {
  return (
    person.diligence !== undefined &&
    daysAgo <= person.joined &&
    daysAgo >= (person.stopped ?? 0) &&
    !(person.breaks ?? []).some(([from, to]) => daysAgo <= from && daysAgo >= to)
  )
}
