import { findRow } from '@/domain/labels'
import type { RedFlagEpisode, RedFlagType } from '@/domain/redFlag'

import { addDays, daysBetween } from '../dates'
import { clients, fullName, type ClientRow } from '../people'
import { isWatched } from './isWatched'
import { SEVERITY_SHARES, signals } from './signals'
import { readHistory, readRecords, type ClientHistory, type Records } from './signals/history'
import type { Finding, Watch } from './signals/watch'
import { triages, type Triage } from './triages'

/** A signal that returns within these days continues its episode. */
const LONGEST_GAP_DAYS = 3
/** Episodes that ended more than these days ago are left out. */
const HISTORY_DAYS = 60

type Sighting = [day: string, finding: Finding]

interface Period {
  startedOn: string
  lastSeenOn: string
  latest: Finding
  worstShare: number
}

/** Days with the signal, oldest first, from the start of the oldest episode that is shown. */
function findSightings(history: ClientHistory, watch: Watch, until: string): Sighting[] {
  const joinedOn = history.client.createdOnUtc.slice(0, 10)
  const sightings: Sighting[] = []
  let daysAway = 0
  for (let age = 0; age < HISTORY_DAYS || daysAway <= LONGEST_GAP_DAYS; age++) {
    const day = addDays(until, -age)
    if (day < joinedOn) break
    const finding = watch(history, day)
    if (finding) sightings.push([day, finding])
    daysAway = finding ? 0 : daysAway + 1
  }
  return sightings.toReversed()
}

/** A signal that gets worse, or returns after a longer gap, starts a new episode without a decision. */
function findPeriods(sightings: readonly Sighting[]): Period[] {
  const periods: Period[] = []
  for (const [day, latest] of sightings) {
    const share = SEVERITY_SHARES[latest.severity]
    const current = periods.at(-1)
    const goesOn =
      current &&
      daysBetween(current.lastSeenOn, day) - 1 <= LONGEST_GAP_DAYS &&
      share <= current.worstShare
    if (goesOn) Object.assign(current, { lastSeenOn: day, latest })
    else periods.push({ startedOn: day, lastSeenOn: day, latest, worstShare: share })
  }
  return periods
}

/** Today, or the last day with records of clients who don't train now, such as archived ones. */
function watchedUntil({ client, workoutDates, weighings }: ClientHistory, today: string): string {
  if (isWatched(client, today)) return today
  const joinedOn = client.createdOnUtc.slice(0, 10)
  const recordedOn = [joinedOn, ...workoutDates, ...weighings.map((row) => row.recordedDate)]
  return (
    recordedOn
      .filter((date) => date < today)
      .sort()
      .at(-1) ?? joinedOn
  )
}

/** A snoozed episode is new again on the chosen day. */
function triageOf(id: string, today: string): Omit<Triage, 'id' | 'clientId'> {
  const { status = 'new', note = null, snoozedUntilDate = null } = triages.get(id) ?? {}
  const isAwake = status === 'snoozed' && (snoozedUntilDate ?? '') <= today
  return isAwake
    ? { status: 'new', note, snoozedUntilDate: null }
    : { status, note, snoozedUntilDate }
}

function episodesOfSignal(history: ClientHistory, type: RedFlagType, today: string) {
  const signal = findRow(signals, type)
  if (!signal) return []
  const { client } = history
  const sightings = findSightings(history, signal.watch, watchedUntil(history, today))
  const remembered = findPeriods(sightings).filter(
    ({ lastSeenOn }) => daysBetween(lastSeenOn, today) < HISTORY_DAYS,
  )
  return remembered.map(({ startedOn, lastSeenOn, latest }): RedFlagEpisode => {
    const episodeId = [client.id, type, startedOn].join('.')
    const { status, note, snoozedUntilDate } = triageOf(episodeId, today)
    const isCurrentlyDetected = lastSeenOn === today
    return {
      episodeId,
      clientId: client.id,
      clientName: fullName(client),
      type,
      description: latest.description,
      severity: latest.severity,
      actionPath: `/clients/${client.id}/${latest.path}`,
      triageStatus: status,
      note,
      snoozedUntilDate,
      riskScore: signal.weight * SEVERITY_SHARES[latest.severity],
      isCurrentlyDetected,
      lastSeenOnUtc: isCurrentlyDetected ? new Date().toISOString() : `${lastSeenOn}T05:00:00.000Z`,
    }
  })
}

/** Current episodes by urgency, then past ones, newest first. */
export function episodesOf(
  client: ClientRow,
  today: string,
  records: Records = readRecords(),
): RedFlagEpisode[] {
  const history = readHistory(client, records)
  return Object.keys(signals)
    .flatMap((type) => episodesOfSignal(history, type as RedFlagType, today))
    .sort(
      (a, b) =>
        Number(b.isCurrentlyDetected) - Number(a.isCurrentlyDetected) ||
        (a.isCurrentlyDetected
          ? b.riskScore - a.riskScore
          : b.lastSeenOnUtc.localeCompare(a.lastSeenOnUtc)),
    )
}

/** Episodes of the trainer's clients, without the demo client, which needs no attention. */
export function episodesOfTrainer(trainerId: string, today: string): RedFlagEpisode[] {
  const records = readRecords()
  return clients
    .filter((client) => client.trainerId === trainerId && !client.isDemo)
    .flatMap((client) => episodesOf(client, today, records))
}
