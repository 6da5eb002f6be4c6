/** Props of the set rows of all exercise types. */
interface SetRowProps {
  /** From 1. */
  setNumber: number
  defaultDifficulty?: number | null
  /** The five-step scale, in place of RPE and RIR. */
  showDifficulty?: boolean
  /** The prescribed rest; without one the row has no timer button. */
  restSeconds?: number | null
  canRemove?: boolean
  /** The values are prefilled and not changed by the athlete yet. */
  standsReady?: boolean
}

export interface StrengthRowProps extends SetRowProps {
  /** Shown in the badge in place of the number. */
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
  /** Without a prescription the athlete chooses between seconds and repetitions. */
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
 * Grid columns of a strength set: badge, weight, "×", repetitions, on wide cards the rating, buttons. The
 * width is that of the nearest container, which is the card. Lists with wider badges or buttons set the
 * two CSS variables.
 */
export const STRENGTH_COLUMNS = [
  'grid-cols-[var(--set-badge,28px)_minmax(0,1.35fr)_8px_minmax(0,1fr)_var(--set-buttons,84px)]',
  '@xl:grid-cols-[var(--set-badge,28px)_7rem_8px_5.5rem_minmax(0,1fr)_8rem]',
]

/** Styles minutes and seconds like the other fields of a set, with the units inside. */
export const SHORT_DURATION = [
  'grow justify-start [&>div]:w-auto [&>div]:flex-1 @xl:[&>div]:w-24 @xl:[&>div]:flex-none',
  '[&>span]:pointer-events-none [&>span]:mr-1 [&>span]:-ml-9 [&>span]:w-7 [&>span]:text-right [&>span]:text-2xs',
  '[&_input]:h-11 [&_input]:pr-8 [&_input]:text-left [&_input]:text-lg [&_input]:font-semibold',
  'lg:[&_input]:h-10 lg:[&_input]:text-base',
]
