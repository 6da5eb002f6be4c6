/*
 * Lists, for many kinds of record in the API's answers, which fields may be left out or null. Each
 * entry names the marks by which a record is recognised and the gaps it may have. The domain types
 * check the entries at compile time, and at run time only plain lists of names remain. The lists
 * change nothing by themselves; they are data for code that makes answers sparse.
 */
import type { ClientAttachment } from '@/domain/attachment'
import type { Checkin, CheckinTemplateSummary } from '@/domain/checkin'
import type { Client, ClientListItem, EngagementScore } from '@/domain/client'
import type { CurrentWeight, NextCheckin } from '@/domain/clientHome'
import type { Exercise } from '@/domain/exercise'
import type { MobilityCompliance } from '@/domain/exerciseProgress'
import type { CatalogItem } from '@/domain/food'
import type { DiaryDay, DiaryEntryAnswer } from '@/domain/foodDiary'
import type { ClientNotificationAction, TrainerNotification } from '@/domain/notification'
import type { PlanAnswer } from '@/domain/nutrition'
import type { PublicBranding } from '@/domain/onboarding'
import type {
  AllowedSubstitution,
  AssignedProgram,
  ProgramDayEntry,
  TemplateSummary,
} from '@/domain/program'
import type { DailyTarget } from '@/domain/progress'
import type { Question } from '@/domain/questionnaire'
import type { RedFlag } from '@/domain/redFlag'
import type { GlobalSearchItem } from '@/domain/search'
import type { TrainerProfile } from '@/domain/trainer'
import type {
  RecordedSet,
  SubstitutionCandidate,
  WorkoutDaySummary,
  WorkoutFeedback,
  WorkoutResult,
} from '@/domain/workout'
import type { WorkoutFeedSession } from '@/domain/workoutFeed'

/**
 * `keyof` can also yield number and symbol keys. Only string keys are kept, since the entries end
 * up as lists of strings.
 */
type Name<Fields> = Extract<keyof Fields, string>

/** The fields that can be missing or null by the application's own types. */
type Optional<Fields> = {
  /**
   * Each field is mapped to its own name or to `never`, and the index at the end joins the results
   * into a union, from which `never` vanishes. For `{ id: string; note: string | null; tags?:
   * string[] }` it gives 'note' | 'tags'. The `-?` removes the optional modifier, which would
   * otherwise add `undefined` to that union.
   */
  [Field in Name<Fields>]-?: null extends Fields[Field]
    ? Field
    : undefined extends Fields[Field]
      ? Field
      : never
}[Name<Fields>]

/**
 * The three lists differ in what happens to a real value: `absent` and `empty` lose it, while
 * `absentIfEmpty` only drops a field that holds nothing. Fields whose values a person needs to see
 * therefore belong in the last one. A field that is in none of the lists stays as it is.
 */
interface Gaps<Field> {
  /** Always left out. */
  absent?: readonly Field[]
  /** Always null. */
  empty?: readonly Field[]
  /** Left out instead of being null or an empty list: people would miss their values. */
  absentIfEmpty?: readonly Field[]
}

/**
 * The field names are plain strings here, so that records of different types fit in one list. A
 * mark can also be a gap, as `trainerNote` is for a client in the list, so a record has to be
 * recognised before its fields are taken away.
 */
export interface MeagreRecord extends Gaps<string> {
  /** The fields by which the record is recognised in an answer. */
  marks: readonly string[]
  /** A field by which a similar record is told apart. */
  strange?: string
}

/**
 * `Fields` can't be inferred from the arguments, so each call names its type. That type then
 * limits what the call accepts: a mark must be one of its fields, and a gap must be a field that
 * can be missing or null. If a domain type renames a field or makes it required, the entry stops
 * compiling instead of going stale. `strange` is a plain string and isn't checked this way.
 */
const record = <Fields>(
  marks: readonly Name<Fields>[],
  gaps: Gaps<Optional<Fields>>,
  strange?: string,
): MeagreRecord => ({ marks, strange, ...gaps })

/**
 * Four records share these fields: program entries, allowed substitutions, substitution candidates
 * and exercises. `as const` keeps the literal names; as a plain `string[]` they wouldn't pass the
 * check in `record`. Each of the four types must allow all three fields to be missing or null.
 */
const DETAILS = ['equipmentTypeId', 'equipmentTypeName', 'description'] as const

/** What the contract of the API allows an answer to lack. */
export const OPTIONAL_FIELDS: readonly MeagreRecord[] = [
  record<Client>(['hasClientAccount'], {
    absent: ['contraindications', 'checkInAssignments'],
    empty: [
      ...(['lastName', 'age', 'height', 'startWeight', 'phone', 'email'] as const),
      ...(['telegramUsername', 'avatarUrl', 'timeZoneId', 'introProtocol'] as const),
    ],
  }),
  record<ClientListItem>(['activeProgramStatus', 'trainerNote'], {
    empty: ['age', 'avatarUrl', 'trainerNote'],
  }),
  record<EngagementScore>(['previousScore'], { absent: ['trend'], empty: ['previousScore'] }),
  record<NextCheckin>(['nextDueDate'], { absent: ['nextWindowOpensOn'] }),
  record<CurrentWeight>(['weeklyChange'], { empty: ['trend', 'weeklyChange'] }),
  record<TrainerProfile>(['onboardingTourCompleted'], { empty: ['avatarUrl'] }),
  record<PublicBranding>(['trainerName', 'logoUrl'], {
    empty: ['primaryColor', 'logoUrl', 'welcomeMessage'],
  }),
  record<DailyTarget>(['targetSteps'], { absent: ['trainerComment'] }),

  record<AssignedProgram>(['allowClientAdHocSubstitutions'], {
    absent: ['volume'],
    empty: ['clientFeedbackModeId'],
    absentIfEmpty: ['workoutDeloads'],
  }),
  record<ProgramDayEntry>(['prescription', 'exerciseName', 'order'], {
    empty: [...DETAILS, 'videoUrl', 'note', 'prescriptionModifiedOnUtc'],
  }),
  record<AllowedSubstitution>(['prescriptionOverride'], {
    empty: [...DETAILS, 'videoUrl', 'videoKey'],
  }),
  record<SubstitutionCandidate>(['source'], { empty: [...DETAILS, 'videoUrl'] }),
  record<Exercise>(['hasUploadedVideo'], {
    empty: [...DETAILS, 'exerciseTypeId'],
  }),
  record<TemplateSummary>(['trainingDayCount'], { absent: ['plannedSessionCount'] }),

  record<WorkoutResult>(['recordedBy'], {
    absentIfEmpty: ['substitutionOrigin', 'performedExerciseSource'],
  }),
  record<RecordedSet>(['isMaxWeightPr'], { absent: ['feedbackModeId'] }),
  record<WorkoutFeedback>(['text', 'mediaUrls'], { absentIfEmpty: ['mediaUrls'] }, 'givenOnUtc'),
  record<WorkoutDaySummary>(['totalExercises', 'averageRpe'], {
    empty: ['substitutedExercises', 'averageRpe'],
  }),
  record<WorkoutFeedSession>(['hasDeload'], {
    absent: ['avatarUrl', 'substitutedCount', 'averageRpe'],
    absentIfEmpty: ['deloadReasonId'],
  }),
  record<MobilityCompliance['exercises'][number]>(['sessionsLast30Days'], {
    absentIfEmpty: ['lastHoldSeconds', 'lastReps'],
  }),

  record<Checkin>(['isOverdue'], { absent: ['submittedOnUtc'] }),
  record<CheckinTemplateSummary>(['fieldCount'], { absent: ['scheduleFrequencyName'] }),
  record<Question>(['typeId', 'text', 'required'], { absentIfEmpty: ['options'] }),
  record<ClientAttachment>(['originalFileName'], { empty: ['note'] }),
  record<RedFlag>(['severity'], {
    absent: ['note', 'snoozedUntilDate'],
    empty: ['actionPath'],
  }),
  record<TrainerNotification>(['notificationTypeName', 'relatedClientId'], {
    absentIfEmpty: ['relatedClientId', 'relatedEntityId'],
  }),
  record<ClientNotificationAction>(['actionLabel'], { absent: ['actionUrl', 'actionLabel'] }),
  record<GlobalSearchItem>(['title', 'subtitle'], { absent: ['subtitle'] }),

  record<PlanAnswer>(['recommendations', 'calories'], {
    absentIfEmpty: ['trainingDayMacros', 'waterIntake', 'recommendations', 'supplements'],
  }),
  record<DiaryDay>(['dayTypeSource'], {
    absentIfEmpty: ['target', 'restTarget', 'trainingTarget', 'dayTotal'],
  }),
  record<DiaryEntryAnswer>(['consumedAt'], {
    absent: ['foodBrand'],
    absentIfEmpty: ['createdByTrainerId'],
  }),
  record<CatalogItem>(['catalogItemId', 'names'], {
    absent: ['attribution'],
    absentIfEmpty: ['barcode', 'brand', 'declaredCalories', 'correctedOnUtc', 'servingAmount'],
  }),
]
