import { idFor } from '../ids'

export type Rhythm = 'daily' | 'weekly' | 'biweekly' | 'monthly'

/** A seeded client, or a trainer who records their own training. Days are counted back from today. */
export interface Person {
  /** The person's name in the seeds, and usually in the e-mail address. */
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
  /** Lacks the permissions for scanning food labels. */
  withoutScanner?: true
  /** Became a client after an intro workout. */
  hadIntro?: true
  /** Missing for people without a photo. */
  portrait?: 'longHair' | 'shortHair'
  /** The share of planned activities that this person does. Missing for people without any records. */
  diligence?: number
  /** Kilograms a week; negative for people who lose weight. */
  weightChange?: number
  /** Reports bad sleep for the last two weeks. */
  isWornOut?: true
  /** Periods without records, such as holidays. */
  breaks?: [from: number, to: number][]
  /** Stopped recording this many days ago. */
  stopped?: number
  /** Also takes photos in the poses that her own trainer has named. */
  sendsCloseUps?: true
  steps?: { target: number; comment?: string }
  calories?: number
  hasTrainingDayMacros?: true
  checkIns?: Rhythm
  /** A second template, beside the first. */
  alsoChecksIn?: Rhythm
  /** Days until the next check-in is due. Default: random. */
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

/** The part of a person's key that seeds refer to: the keys of demo clients also have a random part. */
export const characterOf = (key: string): string => key.replace(/-.*/, '')

export const clientId = (key: string): string => idFor('client', key)
export const trainerId = (key: 'marina' | 'timur'): string => idFor('trainer', key)

/** The id of the seeded trainer or client, under which their records are stored. */
export const personId = ({ key, isTrainer }: Person): string =>
  idFor(isTrainer ? 'trainer' : 'client', key)

/** Whether the person used the application `daysAgo` days ago. */
export function wasThere(person: Person, daysAgo: number): boolean {
  return (
    person.diligence !== undefined &&
    daysAgo <= person.joined &&
    daysAgo >= (person.stopped ?? 0) &&
    !(person.breaks ?? []).some(([from, to]) => daysAgo <= from && daysAgo >= to)
  )
}
