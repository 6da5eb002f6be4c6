import { randomUUID } from 'node:crypto'

import type {
  BodyWeightEntry,
  DailyStepsEntry,
  DailyTarget,
  MeasurementsEntry,
  MeasurementValue,
  ProgressPhoto,
} from '@/domain/progress'

import { idFor } from '../ids'
import { table, type Row, type Table } from '../store'

interface OfClient {
  /** A client's id, or a trainer's for own records. */
  clientId: string
}

interface Dated extends Row, OfClient {
  recordedDate: string
}

export interface MeasurementsRow extends OfClient, Omit<MeasurementsEntry, 'entries'> {
  entries: MeasurementValue[]
}

export interface PhotoRow extends OfClient, Omit<ProgressPhoto, 'url' | 'poseName'> {
  storageKey: string
}

export interface PoseRow extends Row {
  poseId: number
  name: string
  displayOrder: number
  /** The trainer who added the pose; null for built-in ones. */
  trainerId: string | null
}

export const bodyWeights = table<BodyWeightEntry & OfClient>('bodyWeights')
export const measurements = table<MeasurementsRow>('measurements')
export const photos = table<PhotoRow>('photos')
export const poses = table<PoseRow>('poses')
export const dailySteps = table<DailyStepsEntry & OfClient>('dailySteps')
/** Daily step targets. Each has its client's id. */
export const dailyTargets = table<DailyTarget & Row>('dailyTargets')

export function datedRowsOf<T extends Dated>(rows: Table<T>, clientId: string): T[] {
  return rows
    .filter((row) => row.clientId === clientId)
    .sort((a, b) => (a.recordedDate < b.recordedDate ? -1 : 1))
}

/** Always the same id for a client and day, so that a later figure replaces the earlier one. */
export const idForDay = <T extends Dated>(rows: Table<T>, clientId: string, date: string): string =>
  idFor(rows.name, clientId, date)

export function recordWeight(
  clientId: string,
  recordedDate: string,
  weight: number,
  createdOnUtc = new Date().toISOString(),
): void {
  const id = idForDay(bodyWeights, clientId, recordedDate)
  bodyWeights.put({ id, clientId, weight, recordedDate, createdOnUtc })
}

export function recordSteps(
  clientId: string,
  recordedDate: string,
  stepsCount: number,
): DailyStepsEntry {
  const id = idForDay(dailySteps, clientId, recordedDate)
  dailySteps.put({ id, clientId, recordedDate, stepsCount })
  return { id, recordedDate, stepsCount }
}

export function girthsOn(clientId: string, date: string): readonly MeasurementValue[] {
  return measurements.get(idForDay(measurements, clientId, date))?.entries ?? []
}

let areSetsApart = false

/** Whether measurements that are recorded on the same day stay a set of their own. */
export function keepSetsApart(areApart: boolean): void {
  areSetsApart = areApart
}

/** By default, values measured again on the same day replace the earlier ones. */
export function recordMeasurements(
  clientId: string,
  recordedDate: string,
  entries: MeasurementValue[],
): void {
  const id = areSetsApart ? randomUUID() : idForDay(measurements, clientId, recordedDate)
  const earlier = areSetsApart ? [] : girthsOn(clientId, recordedDate)
  const values = new Map([...earlier, ...entries].map((entry) => [entry.measurementPointId, entry]))
  measurements.put({ id, clientId, recordedDate, entries: [...values.values()] })
}
