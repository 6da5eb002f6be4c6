import type { Checkin, CheckinStatus } from '@/domain/checkin'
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

/** To the trainer it says whose turn it is. */
const REVIEW_BADGES: Badges = {
  ...BADGES,
  pending: { label: 'Ожидает отправки', variant: 'nb-neutral' },
  submitted: { label: 'Ожидает ревью', variant: 'nb-accent' },
}

const findBadge = (badges: Badges, status: string): StatusBadge =>
  findRow(badges, status.toLowerCase()) ?? { label: status, variant: 'nb-neutral' }

export const checkinStatusBadge = (status: string): StatusBadge => findBadge(BADGES, status)

export const checkinReviewBadge = (status: string): StatusBadge => findBadge(REVIEW_BADGES, status)

export function checkinListBadge({ status, isOverdue, submittedLate }: Checkin): StatusBadge {
  if (isOverdue && status.toLowerCase() === 'pending') {
    return { label: 'Просрочен', variant: 'nb-warning' }
  }
  if (submittedLate) return { label: 'Сдан с опозданием', variant: 'nb-warning' }
  return checkinStatusBadge(status)
}
