import type { ExerciseRow } from '../../exercises/library'
import type { PlannedDay, PlannedExercise } from '../../programs/plan'

/** The weight for about eight repetitions, as a share of a trained man's body weight. */
const shares: Record<string, number> = {
  'Приседания со штангой': 1,
  'Фронтальные приседания': 0.75,
  'Гакк-приседания': 1.1,
  'Жим ногами': 2,
  'Становая тяга': 1.4,
  'Становая тяга с трэп-грифом': 1.25,
  'Румынская тяга со штангой': 0.9,
  'Ягодичный мост со штангой': 1.2,
  'Жим штанги лёжа': 0.8,
  'Жим штанги на наклонной скамье': 0.65,
  'Жим штанги узким хватом': 0.65,
  'Жим штанги стоя': 0.5,
  'Тяга штанги в наклоне': 0.7,
  'Подъём штанги на бицепс': 0.33,
  'Французский жим лёжа': 0.3,
  'Сгибание рук на скамье Скотта': 0.28,
  'Жим гантелей лёжа': 0.3,
  'Жим гантелей на наклонной скамье': 0.27,
  'Жим гантелей сидя': 0.22,
  'Тяга гантели в наклоне': 0.32,
  'Румынская тяга с гантелями': 0.28,
  'Приседания с гантелью у груди': 0.28,
  'Прогулка фермера': 0.35,
  'Подъём гантелей через стороны': 0.1,
  'Разведение гантелей в наклоне': 0.09,
  'Тяга верхнего блока к груди': 0.65,
  'Тяга горизонтального блока': 0.65,
  'Подъём руки через сторону на блоке': 0.08,
  'Отведение ноги назад на блоке': 0.12,
}

/** Defaults by equipment for exercises missing above, with the smallest step between weights. */
const equipment: Record<number, { share: number; step: number }> = {
  1: { share: 0.5, step: 2.5 },
  2: { share: 0.16, step: 2 },
  3: { share: 0.55, step: 5 },
  4: { share: 0.3, step: 2.5 },
  7: { share: 0.2, step: 4 },
}

export function loadStep({ equipmentTypeId }: Pick<ExerciseRow, 'equipmentTypeId'>): number {
  return equipment[equipmentTypeId ?? 0]?.step ?? 0
}

/** The first weight; null for exercises without one. `strength` is 1 for a trained man. */
export function startingLoad(
  { name, equipmentTypeId }: ExerciseRow,
  bodyWeight: number,
  strength: number,
): number | null {
  const known = equipment[equipmentTypeId ?? 0]
  if (!known) return null
  const weight = (shares[name] ?? known.share) * bodyWeight * strength
  return Math.max(1, Math.round(weight / known.step)) * known.step
}

const LESS_BY_REPETITION = 0.04

/** For exercises with heavy and light days: the light day's share of the heavy day's weight. */
export function shareOfHeaviest(
  days: readonly PlannedDay[],
  { exerciseId, prescription }: PlannedExercise,
): number {
  const repetitions = days
    .flatMap(({ exercises }) => exercises)
    .filter((exercise) => exercise.exerciseId === exerciseId)
    .map((exercise) => exercise.prescription.repsMin ?? 0)
  const more = (prescription.repsMin ?? 0) - Math.min(...repetitions)
  return 1 - more * LESS_BY_REPETITION
}
