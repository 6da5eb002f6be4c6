/*
 * Gathers everything a trainer's dashboard shows for one day. It narrows the clients to the
 * trainer's own, runs the work lists over them, flattens and sorts the results by urgency, and
 * adds totals and the red flags whose triage is still open. Nothing is stored: each call computes
 * the answer afresh from the tables.
 */
import { ClientStatus } from '@/domain/client'
import { groupEpisodesByClient, type RedFlagEpisode } from '@/domain/redFlag'
import type { TrainerDashboard } from '@/domain/trainerDashboard'

import { findLastRecords } from '../analytics/records'
import { clients } from '../people'
import { programs, statusOn } from '../programs/programs'
import { isProgramOf } from '../programs/routes/plans'
import { resultsByProgram } from '../workouts/results'
import { episodesOfTrainer } from './episodes'
import { expiringPrograms, inactiveClients, waitingCheckIns } from './workLists'

/** The episode still needs the trainer's attention. */
const isOpen = ({ triageStatus }: RedFlagEpisode): boolean =>
  triageStatus === 'new' || triageStatus === 'in_progress'

/** The demo client is counted, but not listed as needing attention. */
export function summarize(trainerId: string, today: string): TrainerDashboard {
  // Both lists are needed: the client totals come from this one, the work lists from the one
  // without demo clients.
  const own = clients.filter((client) => client.trainerId === trainerId)
  const real = own.filter(({ isDemo }) => !isDemo)
  // Due dates compare as texts; the earliest comes first.
  const checkIns = real.flatMap(waitingCheckIns).sort((a, b) => (a.dueDate < b.dueDate ? -1 : 1))
  const expiring = real
    .flatMap((client) => expiringPrograms(client, today))
    .sort((a, b) => a.daysRemaining - b.daysRemaining)
  // Computed once for all clients and handed to each check, rather than searched again per client.
  const lastRecords = findLastRecords(resultsByProgram(), today)
  const inactive = real
    .flatMap((client) => inactiveClients(client, lastRecords, today))
    .sort((a, b) => b.daysInactive - a.daysInactive)
  // The status depends on the day, so it is worked out here for today. Drafts count towards the
  // total, too.
  const currentPrograms = programs.filter(
    (program) =>
      isProgramOf(trainerId, program) && ['Active', 'Draft'].includes(statusOn(program, today)),
  )
  return {
    overview: {
      totalClients: own.length,
      activeClients: own.filter(({ statusId }) => statusId === ClientStatus.Active).length,
      pendingCheckIns: checkIns.length,
      totalPrograms: currentPrograms.length,
    },
    pendingCheckIns: checkIns,
    pendingCheckInsCount: checkIns.length,
    expiringPrograms: expiring,
    expiringProgramsCount: expiring.length,
    inactiveClients: inactive,
    inactiveClientsCount: inactive.length,
    redFlags: groupEpisodesByClient(episodesOfTrainer(trainerId, today).filter(isOpen)),
  }
}
