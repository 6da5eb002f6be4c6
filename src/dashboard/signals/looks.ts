import { CircleAlert, Info, TriangleAlert, type LucideIcon } from '@lucide/vue'

import {
  RISK_TIER_ORDER,
  type RedFlagSeverity,
  type RiskTier,
  type TriageStatus,
} from '@/domain/redFlag'

interface SeverityLook {
  icon: LucideIcon
  row: string
  iconColour: string
}

const SEVERITY_LOOKS: Readonly<Record<RedFlagSeverity, SeverityLook>> = {
  danger: { icon: CircleAlert, row: 'border-error/30 bg-error-dim', iconColour: 'text-error' },
  warning: {
    icon: TriangleAlert,
    row: 'border-warning/35 bg-warning-dim',
    iconColour: 'text-warning',
  },
  info: { icon: Info, row: 'border-border bg-canvas', iconColour: 'text-ink-muted' },
}

/** Has a fallback for severities that this version doesn't know yet. */
export const lookOf = (severity: RedFlagSeverity): SeverityLook =>
  SEVERITY_LOOKS[severity] ?? SEVERITY_LOOKS.info

/** Risk tiers that this version doesn't know look like the lowest one. */
export const knownTier = (tier: RiskTier): RiskTier =>
  RISK_TIER_ORDER.includes(tier) ? tier : 'info'

/** Background colours of bars and dots. */
export const RISK_TIER_COLORS: Readonly<Record<RiskTier, string>> = {
  critical: 'bg-error',
  high: 'bg-warning',
  medium: 'bg-attention',
  low: 'bg-ink-muted',
  info: 'bg-border',
}

export const RISK_TIER_BADGE_STYLES: Readonly<Record<RiskTier, string>> = {
  critical: 'border-error-ink bg-error-dim text-error-ink',
  high: 'border-warning-ink bg-warning-dim text-warning-ink',
  medium: 'border-attention-ink bg-attention-dim text-attention-ink',
  low: 'border-control bg-fill text-ink-soft',
  info: 'border-border bg-fill text-ink-soft',
}

/** Styles for text on the tinted background of a signal's row. */
export const TRIAGE_STATUS_STYLES: Readonly<Record<TriageStatus, string>> = {
  new: 'text-accent-ink',
  in_progress: 'text-warning-ink',
  snoozed: 'text-ink-soft',
  resolved: 'text-success-ink',
  irrelevant: 'text-ink-soft lg:text-ink-muted',
}
