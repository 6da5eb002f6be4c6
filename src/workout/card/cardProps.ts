import type { ClientFeedbackMode, ProgramDayEntry } from '@/domain/program'
import type {
  SubstitutionSelection,
  WorkoutAttachmentKey,
  WorkoutResult,
  WorkoutResultChange,
} from '@/domain/workout'

import type { ShownResult } from '../dayResults'
import type { EnteredExercise, EnteredSet } from '../drafts/content'
import type { EffortScale } from './hiddenScales'

export interface ExerciseCardProps {
  exercise: ProgramDayEntry
  /** Null: never done before. Undefined: not known yet. */
  previousResults?: WorkoutResult | null
  todayResult?: ShownResult | null
  isComplete?: boolean
  isSkipped?: boolean
  clientFeedbackModeId?: ClientFeedbackMode
  deloadActive?: boolean
  readonly?: boolean
  showTrainerPlanUpdateMarker?: boolean
  trainerComment?: string | null
  /** Given when the workout is not the athlete's own. */
  clientId?: string

  // What was entered before: read once, when the card is made.
  initialSets?: readonly EnteredSet[]
  initialHiddenScales?: readonly EffortScale[]
  initialNote?: string
  initialAttachmentKeys?: readonly WorkoutAttachmentKey[]
  initialSubstitution?: SubstitutionSelection | null
  /** Names that draft on the device. */
  draftPlace?: string
  /** Of what is recorded. */
  initialCorrection?: EnteredExercise

  /** Any exercise of the library may replace the prescribed one. */
  allowAdHocSubstitution?: boolean
  /** The host asks for that exercise and records it; else the card has a dialog of its own. */
  clientAdHocMode?: boolean
  /** What the host was told, in that mode. */
  clientAdHocSelection?: SubstitutionSelection | null
  /** Why no other exercise can be chosen now. */
  adHocBlockedReason?: string | null
  /** A replacement is on its way to the service, or it is not known whether it has arrived. */
  directOperationState?: 'submitting' | 'unknown' | null
  /** The result can be taken back, or an exercise without one. */
  canDelete?: boolean

  /** The program has it no more: it can only be recorded or dropped. */
  isRemoved?: boolean

  showDeferAction?: boolean
  showPrescription?: boolean
  showQuickActions?: boolean
  showVideoUploader?: boolean

  /** Stores a corrected result; answers whether that was done. */
  updateResult?: (change: WorkoutResultChange) => Promise<boolean>
  /** Rests can be started as long as somebody listens. */
  onStartRest?: (seconds: number, label: string) => void
}
