import type { ClientFeedbackMode, ProgramDayEntry } from '@/domain/program'
import type {
  SubstitutionSelection,
  WorkoutAttachmentKey,
  WorkoutResult,
  WorkoutResultChange,
} from '@/domain/workout'

import type { ShownResult } from '../dayResults'
import type { EnteredCorrection, SetsByExercise } from '../drafts/content'
import type { EnteredSet } from '../drafts/enteredSet'
import type { EffortScale } from './hiddenScales'

export interface ExerciseCardProps {
  exercise: ProgramDayEntry
  /** Null: never done before. Undefined: not loaded yet. */
  previousResults?: WorkoutResult | null
  todayResult?: ShownResult | null
  isComplete?: boolean
  isSkipped?: boolean
  clientFeedbackModeId?: ClientFeedbackMode
  deloadActive?: boolean
  readonly?: boolean
  showTrainerPlanUpdateMarker?: boolean
  trainerComment?: string | null
  /** Set when a trainer records a client's workout. */
  clientId?: string

  // Values from the draft. Read only when the card is created.
  initialSets?: readonly EnteredSet[]
  initialSetAside?: SetsByExercise
  initialHiddenScales?: readonly EffortScale[]
  initialNote?: string
  initialAttachmentKeys?: readonly WorkoutAttachmentKey[]
  initialSubstitution?: SubstitutionSelection | null
  /** The key of the exercise's draft on the device. */
  draftPlace?: string
  /** An unfinished correction of the recorded result. */
  initialCorrection?: EnteredCorrection

  /** Any exercise of the library may replace the prescribed one. */
  allowAdHocSubstitution?: boolean
  /** The page shows the library dialog and submits the pick; otherwise the card has its own dialog. */
  clientAdHocMode?: boolean
  /** The exercise chosen in the page's dialog, in that mode. */
  clientAdHocSelection?: SubstitutionSelection | null
  /** Why no other exercise can be chosen now. */
  adHocBlockedReason?: string | null
  /** A pick from the library is being submitted, or its outcome is unknown after a lost answer. */
  directOperationState?: 'submitting' | 'unknown' | null
  /** Shows the button that deletes the result, or the exercise when it has none. */
  canDelete?: boolean

  /** The former main exercise, for which sets were typed before the trainer put this one in its place. */
  typedFor?: string
  /** The trainer removed the exercise from the program: it can only be recorded or discarded. */
  isRemoved?: boolean

  showDeferAction?: boolean
  showPrescription?: boolean
  showQuickActions?: boolean
  showVideoUploader?: boolean

  /** Stores a corrected result; resolves to false on failure. */
  updateResult?: (change: WorkoutResultChange) => Promise<boolean>
  /** Without this listener the sets have no rest buttons. */
  onStartRest?: (seconds: number, label: string) => void
}
