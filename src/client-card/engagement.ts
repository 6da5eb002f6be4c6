/*
 * Turns engagement data into display texts and colours. Zones and part keys are looked up in two
 * tables, and a key missing from them leads to a fallback: the look of `unknown` for a zone,
 * undefined for a part.
 */
import type { EngagementBreakdownItem, EngagementScore, EngagementZone } from '@/domain/client'
import { findRow } from '@/domain/labels'

interface ZoneLook {
  label: string
  color: string
}

const ZONES: Readonly<Record<EngagementZone, ZoneLook>> = {
  high: { label: 'Высокая', color: 'text-success-ink' },
  medium: { label: 'Средняя', color: 'text-ink' },
  low: { label: 'Низкая', color: 'text-warning-ink' },
  critical: { label: 'Критичная', color: 'text-error-ink' },
  unknown: { label: 'Н/Д', color: 'text-ink-soft' },
}

/** Zones that this version doesn't know look like an unknown one. */
export const lookOfZone = (zone: string = 'unknown'): ZoneLook =>
  findRow(ZONES, zone) ?? ZONES.unknown

interface PartTexts {
  label: string
  missing: string
  describe: (percent: number) => string
}

const PARTS: Readonly<Record<EngagementBreakdownItem['key'], PartTexts>> = {
  compliance: {
    label: 'Тренировки',
    missing: 'нет программы',
    describe: (percent) => `${percent}% выполнено`,
  },
  check_in_timeliness: {
    label: 'Чек-ины',
    missing: 'нет чек-инов',
    describe(percent) {
      // The percentage arrives already rounded by `describePart`, so 0.895 counts as 90 here and
      // 0.594 as 59, just below the second limit.
      if (percent >= 90) return 'вовремя'
      return percent >= 60 ? 'с опозданием' : 'поздно или пропуски'
    },
  },
  set_completeness: {
    label: 'Полнота записи',
    missing: 'нет подходов',
    describe: (percent) => `${percent}% подходов с reps`,
  },
}

/** Undefined for parts that this version doesn't know. */
export function describePart({ key, value }: EngagementBreakdownItem) {
  const part = findRow(PARTS, key)
  if (!part) return undefined
  return {
    label: part.label,
    text: value === null ? part.missing : part.describe(Math.round(value * 100)),
  }
}

/** The change since the previous score; empty if one of the two is missing. */
export function formatChange({ score, previousScore }: EngagementScore): string {
  // Compared with null rather than by truthiness, because 0 is a real score: 0 after 5 gives "-5".
  if (score === null || previousScore === null) return ''
  const change = score - previousScore
  // A negative number brings its own minus, so only a rise needs a sign added.
  return change > 0 ? `+${change}` : String(change)
}
