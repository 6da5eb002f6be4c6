import type { ClientFeedbackMode, ProgramDayEntry } from '@/domain/program'
import type {
  SubstitutionSelection,
  WorkoutAttachmentKey,
  WorkoutResult,
  WorkoutResultChange,
  WorkoutSet,
} from '@/domain/workout'

import type { ShownResult } from '../dayResults'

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
  initialSets?: readonly WorkoutSet[]
  initialNote?: string
  initialAttachmentKeys?: readonly WorkoutAttachmentKey[]
  initialSubstitution?: SubstitutionSelection | null

  showDeferAction?: boolean
  showPrescription?: boolean
  showQuickActions?: boolean
  showVideoUploader?: boolean

  /** Stores a corrected result; answers whether that was done. */
  updateResult?: (change: WorkoutResultChange) => Promise<boolean>
  /** Rests can be started as long as somebody listens. */
  onStartRest?: (seconds: number, label: string) => void
}
