/*
 * Shapes seeded data so that the dashboard has troubles and decisions to show. First the latest
 * workouts of some clients are rewritten, then decisions are stored for the episodes that result.
 * This order matters, since episodes are computed from the records and a decision is kept under
 * the episode's id, which contains its first day.
 */
import type { RedFlagType } from '@/domain/redFlag'

import { addDays } from '../dates'
import { exercises } from '../exercises/library'
import { clients } from '../people'
import { clientId } from '../seeds/person'
import { results, resultsOfAthlete } from '../workouts/results'
import { episodesOf } from './episodes'
import { triages, type Triage } from './triages'

interface Trouble {
  key: string
  exercise: string
  /** The share of the usual weight and the RPE in each of the last three workouts. */
  times: [share: number, rpe: number][]
}

const troubles: Trouble[] = [
  {
    key: 'roman',
    exercise: 'Жим штанги лёжа',
    times: [
      [1, 8],
      [0.96, 8.5],
      [0.92, 9],
    ],
  },
  {
    key: 'maksim',
    exercise: 'Приседания со штангой',
    times: [
      [1, 7],
      [1, 8],
      [1, 9],
    ],
  },
]

/**
 * Results come oldest first, so `times[0]` belongs to the oldest of the chosen workouts and the
 * last entry to the newest.
 */
function sufferFrom({ key, exercise, times }: Trouble, today: string): void {
  const latest = resultsOfAthlete(clientId(key), addDays(today, -60), today)
    .filter(({ exerciseId, isDeload }) => exercises.get(exerciseId)?.name === exercise && !isDeload)
    .slice(-times.length)
  // The heaviest set of all chosen workouts is the base for each of them, read before any is
  // changed. Without workouts this is -Infinity, but then the loop has nothing to update.
  const usualWeight = Math.max(...latest.flatMap(({ sets }) => sets.map((set) => set.weight ?? 0)))
  for (const [index, { id, sets }] of latest.entries()) {
    const [share = 1, rpe = 8] = times[index] ?? []
    // Rounds to steps of 2.5: from a usual 100, the share 0.96 gives 96 and then 95, and 0.92
    // gives 92.5.
    const weight = Math.round((usualWeight * share) / 2.5) * 2.5
    // All workouts get the same, lowest number of repetitions, so that only weight and effort
    // differ between them.
    const reps = Math.min(...latest.flatMap(({ sets }) => sets.map((set) => set.reps ?? 8)))
    results.update(id, { sets: sets.map((set) => ({ ...set, weight, reps, rpe, rir: 10 - rpe })) })
  }
}

type Decision = Partial<Triage> & { key: string; type: RedFlagType; days?: number }

/** The trainer's decisions on signals that exist today. */
const decisions: Decision[] = [
  { key: 'kristina', type: 'low_compliance', status: 'in_progress', note: 'Позвонить в пятницу' },
  { key: 'igor', type: 'wellness_shake', status: 'in_progress' },
  { key: 'pavel', type: 'low_compliance', status: 'snoozed', note: 'В командировке', days: 5 },
  { key: 'vladimir', type: 'photo_gap', status: 'irrelevant', note: 'Договорились без фото' },
  { key: 'sonya', type: 'low_compliance', status: 'resolved', note: 'Сессия, план уже легче' },
]

/** Call this after the people's history was seeded. */
export function seedSignals(today: string): void {
  for (const trouble of troubles) sufferFrom(trouble, today)
  for (const { key, type, days, status = 'new', note = null } of decisions) {
    const client = clients.get(clientId(key))
    // A decision is skipped when the client is unknown or the signal isn't detected today, so
    // changed seeds can silently leave one out.
    const episode =
      client &&
      episodesOf(client, today).find(
        (episode) => episode.type === type && episode.isCurrentlyDetected,
      )
    if (!episode) continue
    const snoozedUntilDate = days ? addDays(today, days) : null
    triages.put({ id: episode.episodeId, clientId: client.id, status, note, snoozedUntilDate })
  }
}
