/*
 * Turns a check-in's status into a label and colour through two tables, one for reviewing and one
 * for the plain state. The plain badge also weighs lateness, so it takes the whole check-in, while
 * the review badge needs only the status text.
 */
import { hasStatus, type Checkin, type CheckinStatus } from '@/domain/checkin'
import { findRow } from '@/domain/labels'
import type { BadgeVariant } from '@/ui/badge'

interface StatusBadge {
  label: string
  variant: BadgeVariant
}
type Badges = Readonly<Record<CheckinStatus, StatusBadge>>

const BADGES: Badges = {
  pending: { label: 'Ожидает', variant: 'nb-neutral' },
  submitted: { label: 'Отправлен', variant: 'nb-accent' },
  reviewed: { label: 'Проверен', variant: 'nb-success' },
  missed: { label: 'Пропущен', variant: 'nb-warning' },
}

/** Badges for the trainer, which say who has to act next. */
const REVIEW_BADGES: Badges = {
  ...BADGES,
  pending: { label: 'Ожидает отправки', variant: 'nb-neutral' },
  submitted: { label: 'Ожидает ревью', variant: 'nb-accent' },
}

/**
 * Lower-cased to fit the table's keys: "PENDING" finds its row, while "Cancelled" has none and is
 * shown as it came.
 */
const findBadge = (badges: Badges, status: string): StatusBadge =>
  findRow(badges, status.toLowerCase()) ?? { label: status, variant: 'nb-neutral' }

export const checkinReviewBadge = (status: string): StatusBadge => findBadge(REVIEW_BADGES, status)

export function checkinStatusBadge(checkin: Checkin): StatusBadge {
  if (checkin.isOverdue && hasStatus(checkin, 'pending')) {
    return { label: 'Просрочен', variant: 'nb-warning' }
  }
  // A late check-in loses this label once it is reviewed, and then reads "Проверен".
  if (checkin.submittedLate && !hasStatus(checkin, 'reviewed')) {
    return { label: 'Сдан с опозданием', variant: 'nb-warning' }
  }
  return findBadge(BADGES, checkin.status)
}
