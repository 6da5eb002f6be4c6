import type { Labels } from './labels'
import { round, writeRounded } from './rounding'

export const MeasurementType = { Chest: 1, Waist: 2, Biceps: 4, Shoulders: 7 } as const

export const MEASUREMENT_LABELS: Labels = {
  1: 'Грудь',
  2: 'Талия',
  3: 'Бёдра',
  4: 'Бицепс',
  5: 'Бедро',
  6: 'Голень',
  7: 'Плечи',
  8: 'Шея',
  9: 'Предплечье',
}

export interface BodyWeightEntry {
  id: string
  /** Kilograms. */
  weight: number
  recordedDate: string
  createdOnUtc: string
}

/** Oldest first; weighings of one day by the time at which they were entered. */
export const sortWeighings = (entries: readonly BodyWeightEntry[]): BodyWeightEntry[] =>
  entries.toSorted(
    (a, b) =>
      a.recordedDate.localeCompare(b.recordedDate) || a.createdOnUtc.localeCompare(b.createdOnUtc),
  )

/** "68.4 кг": charts write decimal points, not commas. */
export const formatWeight = (kilograms: number): string => `${round(kilograms, 1)}\u00A0кг`

/** "+0.2", "-0.4"; a change that rounds to zero is "0.0", without a sign. */
export function formatChange(change: number, digits = 1): string {
  const size = writeRounded(Math.abs(change), digits)
  if (Number(size) === 0) return size
  return `${change > 0 ? '+' : '-'}${size}`
}

export interface WeightTrend {
  direction: 'gaining' | 'losing' | 'stable'
  /** Never negative: `direction` carries the sign. */
  kgPerWeek: number
}

export interface WeightMovingAverage {
  /** The average of the last 7 days, in kilograms. */
  averageWeight: number
}

export interface MeasurementValue {
  measurementPointId: number
  /** Centimetres. */
  value: number
}

export interface MeasurementsEntry {
  id: string
  recordedDate: string
  entries: (MeasurementValue & { measurementPointName?: string })[]
}

export interface ProgressPhoto {
  id: string
  url: string
  poseId: number
  poseName: string
  photoDate: string
}

/** The angle from which a photo is taken; photos name it by `poseId`. */
export interface PoseTemplate {
  id: number
  name: string
  displayOrder: number
  /** Built-in poses belong to all trainers and can't be changed. */
  isSystem: boolean
}

export type NewPose = Pick<PoseTemplate, 'name' | 'displayOrder'>

export interface StrengthProgressExercise {
  exerciseId: string
  exerciseName: string
}

export interface StrengthProgressPoint {
  date: string
  maxWeight: number
  maxReps: number
}

export interface StrengthProgress {
  dataPoints: StrengthProgressPoint[]
}

export interface DailyTarget {
  targetSteps: number
  trainerComment: string | null
}

export interface DailyStepsEntry {
  id: string
  recordedDate: string
  stepsCount: number
}

interface OfClient {
  clientId: string
}

export interface OwnBodyWeight {
  /** Kilograms. */
  weight: number
  recordedDate: string
}

export interface OwnMeasurements {
  recordedDate: string
  entries: MeasurementValue[]
}

export interface NewBodyWeight extends OwnBodyWeight, OfClient {}

export interface NewMeasurements extends OwnMeasurements, OfClient {}

export interface NewProgressPhoto extends OfClient {
  /** The storage key of the uploaded picture. */
  url: string
  poseId: number
  photoDate: string
}
