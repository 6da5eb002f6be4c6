import { findRow } from './labels'

/** Signals: the problems for which the service watches every client, in the order of the filters. */
export const RED_FLAG_TYPE_LABELS = {
  low_compliance: 'Низкая посещаемость',
  trainer_feedback_overdue: 'Просрочен ответ',
  strength_regression: 'Регресс силы',
  wellness_shake: 'Самочувствие',
  stalled_weight: 'Вес стоит',
  weight_wrong_direction: 'Вес не туда',
  recurring_skip: 'Регулярно пропускает',
  rpe_creep: 'Рост RPE',
  photo_gap: 'Нет фото',
  mesocycle_phase_end: 'Конец цикла',
  lapsed_food_logging: 'Бросил дневник',
  chronic_low_protein: 'Мало белка',
} as const

export type RedFlagType = keyof typeof RED_FLAG_TYPE_LABELS

const RED_FLAG_ACTION_LABELS: Readonly<Record<RedFlagType, string>> = {
  low_compliance: 'Открыть программу',
  trainer_feedback_overdue: 'Ответить',
  strength_regression: 'Открыть программу',
  wellness_shake: 'Открыть чек-ин',
  stalled_weight: 'Посмотреть прогресс',
  weight_wrong_direction: 'Посмотреть прогресс',
  recurring_skip: 'Открыть программу',
  rpe_creep: 'Открыть программу',
  photo_gap: 'Открыть чек-ины',
  mesocycle_phase_end: 'Открыть программу',
  lapsed_food_logging: 'Открыть дневник',
  chronic_low_protein: 'Открыть дневник',
}

/** The text of a signal's button. Signals that this version doesn't know get a general one. */
export const labelOfAction = (type: string): string =>
  findRow(RED_FLAG_ACTION_LABELS, type) ?? 'Подробнее'

export type RedFlagSeverity = 'danger' | 'warning' | 'info'

/** From the most urgent one. */
export const RISK_TIER_ORDER = ['critical', 'high', 'medium', 'low', 'info'] as const
export type RiskTier = (typeof RISK_TIER_ORDER)[number]

export const RISK_TIER_LABELS: Readonly<Record<RiskTier, string>> = {
  critical: 'Критично',
  high: 'Высокий',
  medium: 'Средний',
  low: 'Низкий',
  info: 'Заметка',
}

export const RISK_TIER_HINTS: Readonly<Record<RiskTier, string>> = {
  critical: 'заняться сейчас',
  high: 'заняться сегодня',
  medium: 'глянуть на неделе',
  low: 'следить',
  info: 'для информации',
}

/** `score` is the sum of a client's signals. */
export function riskTierOfScore(score: number): RiskTier {
  if (score >= 70) return 'critical'
  if (score >= 40) return 'high'
  if (score >= 20) return 'medium'
  return score >= 1 ? 'low' : 'info'
}

export const TRIAGE_STATUS_LABELS = {
  new: 'Новый',
  in_progress: 'В работе',
  snoozed: 'Отложен',
  resolved: 'Обработан',
  irrelevant: 'Неактуально',
} as const

export type TriageStatus = keyof typeof TRIAGE_STATUS_LABELS

export interface RedFlag {
  type: RedFlagType
  /** The service's description of the signal. */
  description: string
  severity: RedFlagSeverity
  /** A path of the application. */
  actionPath?: string | null
  /** Missing for signals that the trainer can't triage. */
  episodeId?: string | null
  triageStatus: TriageStatus
  /** Written by the trainer. */
  note?: string | null
  snoozedUntilDate?: string | null
}

/** A period in which one client showed one signal. */
export interface RedFlagEpisode extends RedFlag {
  episodeId: string
  clientId: string
  clientName: string
  /** Added to the client's total score. */
  riskScore: number
  /** The signal is still there. */
  isCurrentlyDetected: boolean
  lastSeenOnUtc: string
}

/** The signals of one client, as the dashboard lists them. */
export interface RedFlagClient {
  clientId: string
  clientName: string
  riskTier: RiskTier
  flags: RedFlag[]
}

export interface AtRiskClient extends RedFlagClient {
  riskScore: number
}

const HIGHEST_SCORE = 100

/** The clients who show signals now, the most urgent first. */
export function groupEpisodesByClient(episodes: readonly RedFlagEpisode[]): AtRiskClient[] {
  const byClient = new Map<string, RedFlagEpisode[]>()
  for (const episode of episodes.filter(({ isCurrentlyDetected }) => isCurrentlyDetected)) {
    byClient.set(episode.clientId, [...(byClient.get(episode.clientId) ?? []), episode])
  }
  return [...byClient]
    .map(([clientId, flags]): AtRiskClient => {
      const sum = flags.reduce((sum, { riskScore }) => sum + riskScore, 0)
      const riskScore = Math.min(HIGHEST_SCORE, sum)
      const clientName = flags[0]?.clientName ?? ''
      return { clientId, clientName, riskScore, riskTier: riskTierOfScore(riskScore), flags }
    })
    .sort((a, b) => b.riskScore - a.riskScore || a.clientName.localeCompare(b.clientName, 'ru'))
}

export interface RedFlagEpisodeFilters {
  status?: TriageStatus | 'all'
  clientId?: string
  flagType?: RedFlagType | 'all'
}

export interface RedFlagEpisodeUpdate {
  status: TriageStatus
  /** Only when snoozing. */
  snoozedUntilDate?: string
  /** Null removes it. */
  note: string | null
}
