import type { Labels } from './labels'
import type { MeasurementValue } from './progress'

export const CheckInMetricType = {
  Weight: 1,
  Measurements: 2,
  Photo: 3,
  Question: 4,
  Custom: 5,
  Video: 6,
} as const

export const CHECK_IN_METRIC_LABELS: Labels = {
  1: 'Вес',
  2: 'Замеры',
  3: 'Фото',
  4: 'Ответ на вопрос',
  5: 'Произвольное',
  6: 'Видео',
}

export const CheckInFrequency = { Weekly: 1, Biweekly: 2, Monthly: 3, Daily: 4 } as const

export const CHECK_IN_FREQUENCY_LABELS: Labels = {
  1: 'Еженедельно',
  2: 'Раз в 2 недели',
  3: 'Ежемесячно',
  4: 'Ежедневно',
}

/** The most frequent one first. */
export const CHECK_IN_FREQUENCY_OPTIONS = [4, 1, 2, 3].map((id) => ({
  id,
  label: CHECK_IN_FREQUENCY_LABELS[id] ?? '',
}))

export type CheckinStatus = 'pending' | 'submitted' | 'reviewed' | 'missed'

export interface CheckinTemplateField {
  id: string
  label: string
  typeId: number
  order: number
  required: boolean
}

/** The shape of one check-in, taken from its template when the check-in was created. */
export interface CheckinForm {
  fields: CheckinTemplateField[]
  measurementPointIds: number[]
}

export interface CheckinData {
  weight: number | null
  measurements: MeasurementValue[]
  photos: { poseId: number; url: string }[]
  videos: { url: string }[]
  answers: { questionId: string; answerText: string }[]
}

export interface CheckinFeedback {
  text: string
  mediaUrls: string[]
  givenOnUtc: string
  viewedOnUtc: string | null
}

export interface Checkin {
  id: string
  status: CheckinStatus
  dueDate: string
  submittedOnUtc?: string | null
  /** Counts only while the check-in is pending. */
  isOverdue: boolean
  submittedLate: boolean
  template: CheckinForm | null
  data: CheckinData | null
  feedback: CheckinFeedback | null
}

/** What a kind of check-in asks for, as the trainer edits it. */
export interface CheckinTemplate {
  id: string
  name: string
  fields: CheckinTemplateField[]
  measurementPoints: { pointId: number }[]
}

export interface NewCheckinTemplate {
  name: string
  fields: Omit<CheckinTemplateField, 'id'>[]
  measurementPointIds: number[]
}

export interface CheckinTemplateSummary {
  id: string
  name: string
  createdOnUtc: string
  fieldCount: number
  /** How often clients fill in such a check-in; missing while it is assigned to nobody. */
  scheduleFrequencyName?: string
}

/** A photo or video by its storage key. */
interface StoredFile {
  url: string
}

/** What a client sends; what they left out is null, never an empty list. */
export interface CheckinSubmission {
  weight: number | null
  measurements: MeasurementValue[] | null
  photos: (StoredFile & { poseId: number })[] | null
  answers: CheckinData['answers'] | null
  videos: StoredFile[] | null
}

/** What a trainer fills in for a client; what is empty is left out. */
export interface TrainerCheckinSubmission {
  weight?: number
  photos?: (StoredFile & { poseId: number })[]
  measurements?: MeasurementValue[]
}

export interface NewCheckinFeedback {
  text: string
  /** Storage keys. */
  mediaUrls?: string[]
}

/** Any outcome but the three named ones means that the reminder was sent. */
export interface CheckinReminderResult {
  outcome: 'Cooldown' | 'InAppOnly' | 'Scheduled' | (string & {})
  nextAllowedAtUtc?: string
  scheduledForUtc?: string
  /** "Telegram", or anything else for push; missing if the first answer was lost. */
  channel?: string
}

/** The service may write a status with capitals. */
export const hasStatus = (
  { status }: Pick<Checkin, 'status'>,
  ...wanted: CheckinStatus[]
): boolean => wanted.some((name) => name === status.toLowerCase())

/**
 * Whether a check-in contains what was sent. Photos are compared by pose, and videos only counted, since
 * the service stores them under other addresses.
 */
export function holdsSubmission(
  checkin: Checkin | null,
  sent: CheckinSubmission | TrainerCheckinSubmission,
): boolean {
  const data = checkin?.data
  if (!data) return false
  const { weight, measurements, photos } = sent
  const { answers, videos } = { answers: null, videos: null, ...sent }
  const isSame = <T>(given: T[] | null | undefined, kept: T[], toText: (item: T) => string) =>
    (given ?? []).map(toText).sort().join('\n') === kept.map(toText).sort().join('\n')
  return (
    (weight ?? null) === data.weight &&
    isSame(measurements, data.measurements, (item) => `${item.measurementPointId} ${item.value}`) &&
    isSame(answers, data.answers, (item) => `${item.questionId} ${item.answerText.trim()}`) &&
    isSame(photos, data.photos, ({ poseId }) => String(poseId)) &&
    (videos ?? []).length === data.videos.length
  )
}
