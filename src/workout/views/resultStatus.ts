/*
 * Maps each status of a workout result to the way it is shown, so that views look it up instead of
 * choosing by themselves. The record type demands an entry for every status, so adding a status
 * fails type checking until its look is given here.
 */
import { ArrowLeftRight, CircleCheck, CircleDashed, CircleSlash } from '@lucide/vue'
import type { Component } from 'vue'

import type { WorkoutResultStatus } from '@/domain/workout'
import type { BadgeVariant } from '@/ui/badge'

interface StatusLook {
  label: string
  badge: BadgeVariant
  /**
   * The component itself rather than a rendered element, so one entry can serve many places.
   */
  icon: Component
  colour: string
}

/** Label, badge and icon of each result status. */
export const STATUS_LOOKS: Readonly<Record<WorkoutResultStatus, StatusLook>> = {
  Completed: {
    label: 'Выполнено',
    badge: 'nb-success',
    icon: CircleCheck,
    colour: 'text-success',
  },
  PartiallyDone: {
    label: 'Частично',
    badge: 'nb-warning',
    icon: CircleDashed,
    colour: 'text-warning',
  },
  Skipped: {
    label: 'Пропущено',
    badge: 'secondary',
    icon: CircleSlash,
    colour: 'text-ink-muted',
  },
  Substituted: {
    label: 'Замена',
    badge: 'nb-info',
    icon: ArrowLeftRight,
    colour: 'text-info',
  },
}
