/*
 * Computes a trainer's figures on retention, training, weights, check-ins and engagement from the
 * stored rows, anew on each call. `summarizePractice` selects the clients, reads results and last
 * records once and hands them to one function per topic. Days are ISO date texts, compared as
 * text, and periods are counted from the `today` passed in. Shares and averages are null where
 * there is nothing to measure, so that this differs from a real 0.
 */
import type { AnalyticsSummary } from '@/domain/analytics'
import { ClientStatus } from '@/domain/client'

import { checkIns } from '../checkIns/checkIns'
import { addDays } from '../dates'
import { groupBy } from '../groupBy'
import { clients, type ClientRow } from '../people'
import { summarizeProgram } from '../programs/descriptions'
import { programs, statusOn } from '../programs/programs'
import { bodyWeights } from '../progress/progress'
import { weightMovingAverage } from '../progress/weightTrend'
import { resultsByProgram } from '../workouts/results'
import { countCompletedSessions, type ResultRow } from '../workouts/sessions'
import { findLastRecords } from './records'

/**
 * Check-ins and engagement look back this far; weights have shorter periods of their own.
 */
const WINDOW_DAYS = 30

type Results = ReadonlyMap<string, ResultRow[]>
type Weighings = Parameters<typeof weightMovingAverage>[0]

/**
 * 3 of 4 gives 75, while 0 of 0 gives null instead of NaN.
 */
const percent = (part: number, whole: number): number | null =>
  whole > 0 ? (part / whole) * 100 : null

/** The shares of clients who still recorded something after 30, 60 and 90 days. */
function measureRetention(
  own: readonly ClientRow[],
  lastRecords: ReadonlyMap<string, string>,
  today: string,
): AnalyticsSummary['retention'] {
  const after = (days: number) => {
    // Only clients who have been there long enough can be judged. One created on 2024-01-01 joins
    // the 30-day cohort on 2024-01-31. Invited clients are left out.
    const cohort = own
      .filter(({ statusId }) => statusId !== ClientStatus.Invited)
      .map(({ id, createdOnUtc }) => ({ id, day: addDays(createdOnUtc.slice(0, 10), days) }))
      .filter(({ day }) => day <= today)
    // The last record alone decides, so gaps before it don't matter: for the client above, any
    // record from 2024-01-31 on counts as having stayed 30 days.
    const stayed = cohort.filter(({ id, day }) => (lastRecords.get(id) ?? '') >= day)
    return { share: percent(stayed.length, cohort.length), size: cohort.length }
  }
  const [month, twoMonths, threeMonths] = [after(30), after(60), after(90)]
  return {
    retention30: month.share,
    retention60: twoMonths.share,
    retention90: threeMonths.share,
    cohort30Size: month.size,
    cohort60Size: twoMonths.size,
    cohort90Size: threeMonths.size,
  }
}

function measurePrograms(
  clientIds: ReadonlySet<string>,
  results: Results,
  today: string,
): AnalyticsSummary['trainingCompliance'] {
  // The average is taken over programs, not clients, so someone with two active programs weighs
  // twice.
  const rates = programs
    .filter(
      (program) => clientIds.has(program.clientId ?? '') && statusOn(program, today) === 'Active',
    )
    .map((program) => {
      // A program without results stays in the average with no completed sessions; leaving it out
      // would hide clients who don't train.
      const completedSessions = countCompletedSessions(results.get(program.id) ?? [])
      return summarizeProgram(program, today, completedSessions).completionRatePercentage
    })
  const sum = rates.reduce((total, rate) => total + rate, 0)
  return {
    avgCompletionRate: rates.length > 0 ? sum / rates.length : null,
    activeProgramCount: rates.length,
  }
}

/** The weight change between the last two weighings of the past two weeks. */
function changeOfMeasurements(weighings: Weighings, today: string): number | null {
  // The rows must come oldest first for the last two to be the newest. On June 15 the period
  // starts with June 2. A single weighing lands in `former` and leaves `latest` undefined, which
  // gives null.
  const [former, latest] = weighings
    .filter(({ recordedDate }) => recordedDate > addDays(today, -14))
    .slice(-2)
  return former && latest ? latest.weight - former.weight : null
}

/** The change of the average weight from last week to this week. */
function changeOfAverages(weighings: Weighings, today: string): number | null {
  const weekAgo = addDays(today, -7)
  // Later weighings are taken out, so that the former average rests on nothing recorded after that
  // day.
  const earlier = weighings.filter(({ recordedDate }) => recordedDate <= weekAgo)
  const former = weightMovingAverage(earlier, weekAgo)
  const latest = weightMovingAverage(weighings, today)
  return former && latest ? latest.averageWeight - former.averageWeight : null
}

function countDirections(changes: readonly (number | null)[]) {
  // Differences are rounded to tenths before their sign is read: 0.04 becomes 0 and is stable,
  // -0.06 becomes -1 and is losing. Clients without a change are dropped, so the three counts can
  // add up to fewer than all clients.
  const tenths = changes.flatMap((change) => (change === null ? [] : Math.round(change * 10)))
  return {
    gainingCount: tenths.filter((change) => change > 0).length,
    losingCount: tenths.filter((change) => change < 0).length,
    stableCount: tenths.filter((change) => change === 0).length,
  }
}

function measureWeights(
  clientIds: ReadonlySet<string>,
  today: string,
): AnalyticsSummary['weightTrends'] {
  const byClient = groupBy(bodyWeights.rows.values(), ({ clientId }) => clientId)
  // Sorted by date, as `changeOfMeasurements` relies on it. Clients without weighings get an empty
  // list and end up in none of the counts.
  const all = [...clientIds].map((id) =>
    (byClient.get(id) ?? []).sort((a, b) => (a.recordedDate < b.recordedDate ? -1 : 1)),
  )
  return {
    byMeasurements: countDirections(all.map((rows) => changeOfMeasurements(rows, today))),
    byAverages: countDirections(all.map((rows) => changeOfAverages(rows, today))),
  }
}

/** Check-ins that aren't sent count as missed after their due date, and not at all before it. */
function measureCheckIns(
  clientIds: ReadonlySet<string>,
  today: string,
): AnalyticsSummary['checkInCompliance'] {
  // There is no upper limit for the due date, so a check-in sent ahead of time is included.
  const due = checkIns.filter(
    ({ clientId, dueDate }) => clientIds.has(clientId) && dueDate > addDays(today, -WINDOW_DAYS),
  )
  const completedCheckIns = due.filter(({ submittedOnUtc }) => submittedOnUtc).length
  // One due today isn't missed yet. With two sent, one overdue and one due tomorrow, the total is
  // 3 and the compliance about 66.7 percent.
  const missedCheckIns = due.filter(
    ({ submittedOnUtc, dueDate }) => !submittedOnUtc && dueDate < today,
  ).length
  const totalCheckIns = completedCheckIns + missedCheckIns
  return {
    totalCheckIns,
    compliancePercent: percent(completedCheckIns, totalCheckIns),
    completedCheckIns,
    missedCheckIns,
  }
}

function measureEngagement(
  clientIds: ReadonlySet<string>,
  results: Results,
  lastRecords: ReadonlyMap<string, string>,
  today: string,
): AnalyticsSummary['engagement'] {
  const before = addDays(today, -WINDOW_DAYS)
  // `results` covers the programs of all trainers, so those of other clients are sorted out here.
  const recent = [...results].flatMap(([programId, recorded]) =>
    clientIds.has(programs.get(programId)?.clientId ?? '')
      ? recorded.filter(({ recordedDate }) => recordedDate > before)
      : [],
  )
  const totalWorkoutDays = countCompletedSessions(recent)
  // Any kind of record makes a client active, not just a workout.
  const activeClients = [...clientIds].filter((id) => (lastRecords.get(id) ?? '') > before).length
  // 24 workout days of 2 active clients are 12 each, and over 30 / 7 weeks that makes 2.8 a week.
  return {
    totalWorkoutDays,
    avgWorkoutsPerWeek:
      activeClients > 0 ? totalWorkoutDays / activeClients / (WINDOW_DAYS / 7) : null,
    activeClients,
  }
}

/** The trainer's figures, without the demo client. Archived clients count for retention only. */
export function summarizePractice(trainerId: string, today: string): AnalyticsSummary {
  const own = clients.filter((client) => client.trainerId === trainerId && !client.isDemo)
  // `own` keeps the archived clients for retention: without them, people who stopped and were
  // archived would vanish from the cohorts and raise the shares.
  const current = own.filter(({ statusId }) => statusId !== ClientStatus.Archived)
  const clientIds = new Set(current.map(({ id }) => id))
  const results = resultsByProgram()
  const lastRecords = findLastRecords(results, today)
  return {
    retention: measureRetention(own, lastRecords, today),
    trainingCompliance: measurePrograms(clientIds, results, today),
    weightTrends: measureWeights(clientIds, today),
    checkInCompliance: measureCheckIns(clientIds, today),
    engagement: measureEngagement(clientIds, results, lastRecords, today),
  }
}
