/*
 * Scores a client's engagement from 0 to 100 over the last two weeks, based on completed workouts,
 * check-ins and filled-in sets. partsOn gathers the three shares, breakDown weights them, and
 * total adds up the points. engagementOf does this twice, for today and for a week earlier, to
 * find the trend. Null means no data throughout and is kept apart from a share of 0.
 */
import type { EngagementBreakdownItem, EngagementScore, EngagementZone } from '@/domain/client'

import { checkIns, type CheckInRow } from '../checkIns/checkIns'
import { addDays } from '../dates'
import type { ClientRow } from '../people'
import { activeProgramOf } from '../programs/programs'
import { resultsOfAthlete } from '../workouts/results'
import { countCompletedSessions, countDueSessions, type ResultRow } from '../workouts/sessions'

const WINDOW_DAYS = 14
const WEIGHTS = { compliance: 50, check_in_timeliness: 30, set_completeness: 20 } as const
const LATE_CHECK_IN = 0.7

type Parts = Record<keyof typeof WEIGHTS, number | null>

/**
 * Null says there was nothing to measure, while 0 says nothing was done. Five sessions out of four
 * planned still count as 1.
 */
const share = (part: number, whole: number): number | null =>
  whole > 0 ? Math.min(1, part / whole) : null

/**
 * One check-in on time, one late and one not submitted give 1 + 0.7 + 0 = 1.7 out of 3, about
 * 0.57.
 */
function timeliness(due: CheckInRow[]): number | null {
  const points = due.map<number>(({ submittedOnUtc, submittedLate }) => {
    if (!submittedOnUtc) return 0
    return submittedLate ? LATE_CHECK_IN : 1
  })
  return share(
    points.reduce((sum, point) => sum + point, 0),
    due.length,
  )
}

/** The share of sets with entered repetitions. Sets of time or distance don't count. */
function completeness(results: ResultRow[]): number | null {
  const sets = results
    .flatMap((result) => result.sets)
    .filter((set) => !set.durationSeconds && !set.distanceMeters && !set.holdSeconds)
  return share(sets.filter((set) => set.reps).length, sets.length)
}

function partsOn(client: ClientRow, lastDay: string): Parts | null {
  // Both ends count, so the window starts 13 days before its last day.
  const firstDay = addDays(lastDay, 1 - WINDOW_DAYS)
  // A client created after the first day has no full window yet and gets no score. One created on
  // that day does.
  if (client.createdOnUtc.slice(0, 10) > firstDay) return null
  const results = resultsOfAthlete(client.id, firstDay, lastDay)
  const due = checkIns.filter(
    ({ clientId, dueDate }) =>
      clientId === client.id && dueDate >= firstDay && dueDate < addDays(lastDay, 1),
  )
  // Missed check-ins alone don't make a score: without a single result or submitted check-in, the
  // client counts as unknown, not as 0.
  if (results.length === 0 && !due.some(({ submittedOnUtc }) => submittedOnUtc)) return null
  const program = activeProgramOf(client.id, lastDay)
  // Without an active program nothing is planned, so compliance becomes null and its weight goes
  // to the other parts.
  const planned = program ? countDueSessions(program, results, firstDay, lastDay, client) : 0
  return {
    compliance: share(countCompletedSessions(results), planned),
    check_in_timeliness: timeliness(due),
    set_completeness: completeness(results),
  }
}

/** The weight of parts without data is distributed among the others. */
function breakDown(parts: Parts): EngagementBreakdownItem[] {
  const keys = ['compliance', 'check_in_timeliness', 'set_completeness'] as const
  const known = keys.filter((key) => parts[key] !== null)
  const knownWeight = known.reduce((sum, key) => sum + WEIGHTS[key], 0)
  return keys.map((key) => {
    const value = parts[key]
    // With no compliance, the known weight is 30 + 20 = 50, so timeliness gets 60 and completeness
    // 40. The division only happens for a part with a value, whose own weight keeps knownWeight
    // above 0.
    const weight = value === null ? 0 : Math.round((WEIGHTS[key] / knownWeight) * 100)
    return { key, value, weight, contributionPoints: Math.round((value ?? 0) * weight) }
  })
}

/**
 * The cap is needed because weights are rounded one by one: without completeness they are 62.5 and
 * 37.5, which round to 63 and 38 and could add up to 101.
 */
const total = (breakdown: EngagementBreakdownItem[]): number =>
  Math.min(
    100,
    breakdown.reduce((sum, { contributionPoints }) => sum + contributionPoints, 0),
  )

function zoneOf(score: number): EngagementZone {
  if (score >= 80) return 'high'
  if (score >= 60) return 'medium'
  return score >= 40 ? 'low' : 'critical'
}

function trendOf(change: number): EngagementScore['trend'] {
  if (Math.abs(change) < 3) return 'flat'
  return change > 0 ? 'up' : 'down'
}

export function engagementOf(client: ClientRow, today: string): EngagementScore {
  const parts = partsOn(client, today)
  // The earlier window ends seven days ago, so it shares half of its days with the current one.
  const earlier = partsOn(client, addDays(today, -7))
  // A null passes through here, while an earlier score of 0 stays a number.
  const previousScore = earlier && total(breakDown(earlier))
  if (!parts) return { score: null, previousScore, zone: 'unknown', breakdown: [] }
  const breakdown = breakDown(parts)
  const score = total(breakdown)
  // The trend is left out when there is no earlier score to compare with. A change of 2 points is
  // flat, one of 3 is not.
  return {
    score,
    previousScore,
    zone: zoneOf(score),
    ...(previousScore === null ? {} : { trend: trendOf(score - previousScore) }),
    breakdown,
  }
}
