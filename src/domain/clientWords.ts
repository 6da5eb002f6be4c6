import { formatPluralCount } from '@/core/format'

import { CLIENT_GOAL_LABELS, CLIENT_LEVEL_LABELS, type ClientDraft } from './client'
import { formatWeight } from './progress'

/** What clients and prospective clients have in common. */
type Person = Pick<
  ClientDraft,
  'age' | 'height' | 'startWeight' | 'goalId' | 'goalName' | 'levelId' | 'levelName'
>

/** Age, height, weight, goal and level at the beginning, in words; without a text where unknown. */
export const describeStart = (person: Person) => ({
  age: person.age && formatPluralCount(person.age, 'год', 'года', 'лет'),
  height: person.height && `${person.height}\u00A0см`,
  weight: person.startWeight && formatWeight(person.startWeight),
  goal: CLIENT_GOAL_LABELS[person.goalId] ?? person.goalName,
  level: CLIENT_LEVEL_LABELS[person.levelId] ?? person.levelName,
})
