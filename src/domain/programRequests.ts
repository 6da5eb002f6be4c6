import type { Prescription, PrescriptionSavePayload } from './prescription'
import type { ClientFeedbackMode, TrainingSplit } from './program'
import type { ScheduleMode, DaySchedule } from './schedule'

/** When a new program begins, and how long it goes on. */
export interface ProgramPeriod {
  startDate: string
  weeks: number
}

export interface SelfTemplateAssignment extends ProgramPeriod {
  templateId: string
}

export interface NewSelfProgram extends ProgramPeriod {
  name: string
  splitId: TrainingSplit
}

export interface TemplateAssignment extends Omit<SelfTemplateAssignment, 'weeks'> {
  /** Null lets the service decide. */
  weeks: number | null
  clientId: string
}

export interface NewProgram extends NewSelfProgram {
  clientId: string
}

export interface ProgramCopy extends ProgramPeriod {
  sourceProgramId: string
  targetClientId: string
  name: string
}

export interface ProgramSettings {
  name: string
  splitId: TrainingSplit
  clientFeedbackModeId: ClientFeedbackMode | null
  /** Sent only when it changes. */
  scheduleModeId?: ScheduleMode
  /** The weekday of every day; null for a schedule by frequency. */
  weekdaysByDayId?: Record<string, number> | null
}

export type TemplateSettings = Required<ProgramSettings>

export interface NewTrainingDay extends DaySchedule {
  name: string
}

export interface NewTemplate extends Omit<TemplateSettings, 'weekdaysByDayId'> {
  clientFeedbackModeId: ClientFeedbackMode
  days: (Omit<NewTrainingDay, 'timesPerWeek'> & Partial<NewTrainingDay>)[]
}

export interface NewEntry extends Prescription {
  exerciseId: string
  intensityTechniqueId: 0
}

/** Without a prescription, the alternative follows that of the main exercise. */
export interface NewAlternative extends Partial<PrescriptionSavePayload> {
  exerciseId: string
}

export interface NewExerciseGroup {
  entryIds: string[]
}

/** Filters for past programs. The dates limit when a program ended. */
export interface ArchiveFilters {
  clientId?: string | null
  from?: string | null
  to?: string | null
  isPersonal?: boolean | null
  page?: number
  pageSize?: number
}

export interface TemplateFilters {
  page?: number
  pageSize?: number
  searchTerm?: string | null
  splitId?: TrainingSplit | null
}

export interface Page<T> {
  items: T[]
  /** The number of items on all pages. */
  totalCount: number
}
