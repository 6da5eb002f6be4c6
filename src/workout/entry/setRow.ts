/** What the rows of all exercise types are given. */
interface SetRowProps {
  /** From 1. */
  setNumber: number
  defaultDifficulty?: number | null
  /** The five-step scale, in place of RPE and RIR. */
  showDifficulty?: boolean
  /** Without a rest there is nothing to start. */
  restSeconds?: number | null
  canRemove?: boolean
  /** Its values are filled in beforehand, and nobody has touched them yet. */
  standsReady?: boolean
}

export interface StrengthRowProps extends SetRowProps {
  /** In place of the number. */
  setLabel?: string | null
  defaultWeight?: number | null
  defaultReps?: number | null
  defaultRpe?: number | null
  defaultRir?: number | null
  showRpe?: boolean
  showRir?: boolean
  readonlyWeight?: boolean
  isBodyweight?: boolean
  techniqueId?: number | null
}

export interface CardioRowProps extends SetRowProps {
  defaultDurationSeconds?: number | null
  defaultAvgHr?: number | null
  defaultMaxHr?: number | null
  defaultDistanceMeters?: number | null
  defaultRpe?: number | null
  showRpe?: boolean
}

export interface MobilityRowProps extends SetRowProps {
  /** Nothing is prescribed: whoever trains says whether they hold or repeat. */
  manualEntry?: boolean
  defaultHoldSeconds?: number | null
  defaultReps?: number | null
  targetHoldSeconds?: number | null
  targetRepsMin?: number | null
  targetRepsMax?: number | null
}

export type StrengthEntry = [
  weight: number,
  reps: number,
  rpe: number | null,
  rir: number | null,
  difficulty: number | null,
]

export type CardioEntry = [
  durationSeconds: number | null,
  avgHr: number | null,
  maxHr: number | null,
  distanceMeters: number | null,
  rpe: number | null,
  difficulty: number | null,
]

export type MobilityEntry = [
  holdSeconds: number | null,
  reps: number | null,
  difficulty: number | null,
]

/**
 * The columns of a strength set: badge, weight, sign, repetitions, where there is room the rating, and
 * the buttons. The room is that of the nearest container, so a card is one. A list whose badges or
 * buttons take other room says so by the two variables.
 */
export const STRENGTH_COLUMNS = [
  'grid-cols-[var(--set-badge,28px)_minmax(0,1.35fr)_8px_minmax(0,1fr)_var(--set-buttons,84px)]',
  '@xl:grid-cols-[var(--set-badge,28px)_7rem_8px_5.5rem_minmax(0,1fr)_8rem]',
]

/** Minutes and seconds look like the other fields of a set, with their units inside. */
export const SHORT_DURATION = [
  'grow justify-start [&>div]:w-auto [&>div]:flex-1 @xl:[&>div]:w-24 @xl:[&>div]:flex-none',
  '[&>span]:pointer-events-none [&>span]:mr-1 [&>span]:-ml-9 [&>span]:w-7 [&>span]:text-right [&>span]:text-2xs',
  '[&_input]:h-11 [&_input]:pr-8 [&_input]:text-left [&_input]:text-lg [&_input]:font-semibold',
  'lg:[&_input]:h-10 lg:[&_input]:text-base',
]
