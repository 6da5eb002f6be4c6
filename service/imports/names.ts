import { ExerciseType } from '@/domain/exercise'

import { plain } from '../exercises/search'
import type { Work } from './recognition/work'

const SMALL_WORDS = new Set(['с', 'со', 'на', 'в', 'во', 'из', 'за', 'к', 'по', 'для', 'и'])

/** Equal for "Жим гантелей лёжа" and "жим лежа с гантелями": ignores word order and endings. */
export function nameKey(name: string): string {
  const words = plain(name).match(/[a-zа-я0-9]+/g) ?? []
  const stems = words.filter((word) => !SMALL_WORDS.has(word)).map((word) => word.slice(0, 5))
  return [...new Set(stems)].sort().join(' ')
}

const CARDIO = /бег|ходьб|вело|сайкл|эллип|скакалк|кардио|гребл|степпер|плавани|интервал|табата|лыж/
const MOBILITY = /планка|растяж|мобил|стретч|поза |прокат|заминк|разминк|вис на|дыхан/
const LONGEST_HOLD = 240

/** Whether an exercise with this name is usually done for a time, not for repetitions. */
export const isTimed = (name: string): boolean =>
  MOBILITY.test(plain(name)) || CARDIO.test(plain(name))

/** The type of an unknown exercise. */
export function guessType(name: string, { reps, seconds = 0, meters }: Work): ExerciseType {
  const words = plain(name)
  if (MOBILITY.test(words)) return ExerciseType.Mobility
  if (CARDIO.test(words) || meters || seconds > LONGEST_HOLD) return ExerciseType.Cardio
  return seconds > 0 && reps.length === 0 ? ExerciseType.Mobility : ExerciseType.Strength
}
