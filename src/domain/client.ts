import type { ExerciseType } from './exercise'
import { CLIENT_LIMITS, findLimitFault } from './figureLimits'
import { findRow, type Labels } from './labels'
import type { SetFeedbackMode } from './workout'

export const ClientStatus = {
  Invited: 1,
  Registered: 2,
  Active: 3,
  Paused: 4,
  Archived: 5,
} as const
export type ClientStatus = (typeof ClientStatus)[keyof typeof ClientStatus]

export const CLIENT_STATUS_LABELS: Readonly<Record<ClientStatus, string>> = {
  1: 'Приглашён',
  2: 'Зарегистрирован',
  3: 'Активный',
  4: 'На паузе',
  5: 'Архив',
}

/** How a trainer moves a client from one status to another. */
export type ClientStatusChange = 'activate' | 'pause' | 'resume' | 'restore' | 'archive'
export type ClientStatusAction = ClientStatusChange | 'delete'

const STATUS_ACTIONS: Readonly<Record<ClientStatus, readonly ClientStatusAction[]>> = {
  [ClientStatus.Invited]: ['delete'],
  [ClientStatus.Registered]: ['activate', 'delete'],
  [ClientStatus.Active]: ['pause', 'archive', 'delete'],
  [ClientStatus.Paused]: ['resume', 'archive', 'delete'],
  [ClientStatus.Archived]: ['restore', 'delete'],
}

/** In the order in which menus list them. */
export const clientStatusActions = (statusId: number): readonly ClientStatusAction[] =>
  findRow(STATUS_ACTIONS, statusId) ?? ['delete']

export const CLIENT_GOAL_LABELS: Labels = {
  1: 'Набор массы',
  2: 'Сушка',
  3: 'Рекомпозиция',
  4: 'Здоровье',
}

export const CLIENT_LEVEL_LABELS: Labels = { 1: 'Новичок', 2: 'Средний', 3: 'Продвинутый' }

export const ClientDraftStatus = { InProgress: 1, Completed: 2, Converted: 3 } as const
export type ClientDraftStatus = (typeof ClientDraftStatus)[keyof typeof ClientDraftStatus]

export type EngagementZone = 'high' | 'medium' | 'low' | 'critical' | 'unknown'

export interface EngagementBreakdownItem {
  key: 'compliance' | 'check_in_timeliness' | 'set_completeness'
  /** A fraction from 0 to 1; null when this part has no data. */
  value: number | null
  contributionPoints: number
  weight: number
}

/** How engaged a client was in the last 14 days. */
export interface EngagementScore {
  /** Null until there is enough data. */
  score: number | null
  previousScore: number | null
  zone: EngagementZone
  trend?: 'up' | 'down' | 'flat'
  breakdown: EngagementBreakdownItem[]
}

export interface CheckInAssignment {
  templateId: string
  frequencyId: number
}

export interface IntroExerciseSnapshot {
  trainerExerciseId: string | null
  systemExerciseId: string | null
  exerciseName: string
  exerciseTypeId: ExerciseType
  exerciseTypeName: string
  muscleGroups: { id: number; name: string }[]
  equipmentTypeId: number | null
  equipmentTypeName: string | null
  description: string | null
  videoUrl: string | null
  videoKey: string | null
}

export interface IntroSet {
  id: string
  setNumber: number
  weight: number | null
  reps: number | null
  rpe: number | null
  rir: number | null
  durationSeconds: number | null
  distanceMeters: number | null
  avgHr: number | null
  maxHr: number | null
  holdSeconds: number | null
  difficulty: number | null
  feedbackModeId: SetFeedbackMode | null
}

export interface IntroEntry {
  id: string
  order: number
  exercise: IntroExerciseSnapshot
  sets: IntroSet[]
  note: string | null
  createdOnUtc: string
  modifiedOnUtc: string | null
}

/** The first workout that a trainer records with a prospective client. */
export interface IntroProtocol {
  startedOnUtc: string
  completedOnUtc: string | null
  entries: IntroEntry[]
}

/** Somebody who is not a client yet, with the first workout that a trainer records with them. */
export interface ClientDraft extends Pick<
  Client,
  'id' | 'firstName' | 'lastName' | 'fullName' | 'age' | 'height' | 'startWeight' | 'createdOnUtc'
> {
  statusId: ClientDraftStatus
  statusName: string
  contraindications: string[]
  goalId: number
  goalName: string | null
  levelId: number
  levelName: string | null
  trainerNote: string | null
  introProtocol: IntroProtocol
  convertedClientId: string | null
  completedOnUtc: string | null
  convertedOnUtc: string | null
}

/** The draft has changes that wait for the network or that the service refused. */
export type ClientDraftSyncState = 'pending' | 'failed'

export interface ClientDraftListItem extends Pick<
  ClientDraft,
  | 'id'
  | 'firstName'
  | 'lastName'
  | 'fullName'
  | 'statusId'
  | 'statusName'
  | 'createdOnUtc'
  | 'completedOnUtc'
  | 'convertedClientId'
> {
  exerciseCount: number
  /** Added by this device; the service doesn't send it. */
  localSyncState?: ClientDraftSyncState
}

export interface Client {
  id: string
  firstName: string
  lastName: string | null
  fullName: string
  statusId: ClientStatus
  statusName: string
  goalId: number
  goalName: string
  levelId: number
  levelName: string
  age: number | null
  /** Centimetres. */
  height: number | null
  /** Kilograms. */
  startWeight: number | null
  contraindications?: string[]
  tags: string[]
  phone: string | null
  email: string | null
  /** Without the leading "@". */
  telegramUsername: string | null
  avatarUrl: string | null
  isDemo: boolean
  hasClientAccount: boolean
  timeZoneId: string | null
  engagement: EngagementScore | null
  checkInAssignments?: CheckInAssignment[]
  introProtocol: IntroProtocol | null
  createdOnUtc: string
}

/** Clients without an account need a link to sign up. */
export const shouldShowInvitationBanner = ({
  isDemo,
  hasClientAccount,
  statusId,
}: Pick<Client, 'isDemo' | 'hasClientAccount' | 'statusId'>): boolean =>
  !isDemo && !hasClientAccount && statusId !== ClientStatus.Archived

export interface ClientListItem extends Pick<
  Client,
  | 'id'
  | 'firstName'
  | 'lastName'
  | 'fullName'
  | 'statusId'
  | 'statusName'
  | 'goalId'
  | 'goalName'
  | 'levelId'
  | 'age'
  | 'avatarUrl'
  | 'isDemo'
  | 'createdOnUtc'
> {
  trainerNote: string | null
  /** The name of the current program's status, such as "Draft"; empty without a program. */
  activeProgramStatus: string | null
}

export interface ClientPage {
  items: ClientListItem[]
  totalCount: number
}

/** What a trainer enters about a new client. */
export interface NewClient {
  firstName: string
  lastName: string | null
  age: number | null
  height: number | null
  startWeight: number | null
  goalId: number
  levelId: number
}

export type ClientFigure = keyof typeof CLIENT_LIMITS

/** Why the service would refuse the figure. An empty field and 0 are valid: the figure isn't given. */
export const findFigureFault = (figure: ClientFigure, value: number | null): string | undefined =>
  findLimitFault(CLIENT_LIMITS[figure], value || null)
