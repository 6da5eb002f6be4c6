import type { IndividualSetPrescription } from './prescription'
import { techniqueOf } from './technique'

type Amount = number | null | undefined

const isAmount = (value: Amount): value is number =>
  typeof value === 'number' && Number.isFinite(value) && value >= 0

/** "1ч 5мин 05с": parts that are zero are left out, seconds after a larger part have two digits. */
export function formatDuration(duration: Amount): string {
  if (!isAmount(duration)) return '—'
  const total = Math.trunc(duration)
  if (total === 0) return '0с'
  const hours = Math.trunc(total / 3600)
  const minutes = Math.trunc((total % 3600) / 60)
  const seconds = total % 60
  return [
    hours > 0 && `${hours}ч`,
    minutes > 0 && `${minutes}мин`,
    seconds > 0 && `${String(seconds).padStart(total < 60 ? 1 : 2, '0')}с`,
  ]
    .filter(Boolean)
    .join(' ')
}

/** "45с", "1м 30с", "2 мин"; nothing for no rest. */
export function formatRest(seconds: Amount): string {
  if (!seconds) return ''
  if (seconds < 60) return `${seconds}с`
  const minutes = Math.trunc(seconds / 60)
  const rest = seconds % 60
  return rest > 0 ? `${minutes}м ${rest}с` : `${minutes} мин`
}

function formatRange(min: Amount, max: Amount): string | null {
  const given = [min, max].filter((value) => value !== null && value !== undefined)
  return given.length > 0 ? given.join('-') : null
}

/** Two hyphens for no repetitions, as the fields of the prescription tables have them. */
export function formatRepsRange(min: Amount, max: Amount): string {
  return (min === max ? formatRange(min, null) : formatRange(min, max)) ?? '--'
}

export function formatValueRange(min: Amount, max: Amount): string {
  return formatRange(min, max) ?? '—'
}

export function formatHeartRateRange(min: Amount, max: Amount): string {
  const range = formatRange(min, max)
  return range === null ? '—' : `${range} уд/мин`
}

/** "400 м", "1.5 км". */
export function formatDistance(meters: Amount): string {
  if (!isAmount(meters)) return '—'
  return meters < 1000 ? `${Math.round(meters)} м` : `${Math.round(meters / 100) / 10} км`
}

type SetTechnique = Partial<Pick<IndividualSetPrescription, 'intensityTechniqueId'>>

/**
 * "D1", "D2" for drop sets; "A" for the activation set of myo-reps and "M1", "M2" for what follows.
 * A plain set has no label but its number.
 */
export function getSetLabel(sets: readonly SetTechnique[], index: number): string | null {
  const technique = sets[index]?.intensityTechniqueId
  const earlier = sets.slice(0, index).filter((set) => set.intensityTechniqueId === technique)
  return techniqueOf(technique).nameSet(earlier.length)
}
