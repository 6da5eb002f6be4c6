import type { RedFlag, RedFlagClient, TriageStatus } from './redFlag'

/** What waits for a trainer. Lists may hold fewer than their counts say. */
export interface TrainerDashboard {
  overview: {
    totalClients: number
    activeClients: number
    pendingCheckIns: number
    totalPrograms: number
  }
  pendingCheckIns: {
    checkInId: string
    clientId: string
    clientName: string
    dueDate: string
    summaryHint?: string | null
  }[]
  pendingCheckInsCount: number
  expiringPrograms: {
    programId: string
    programName: string
    clientId: string
    clientName: string
    daysRemaining: number
  }[]
  expiringProgramsCount: number
  inactiveClients: { clientId: string; clientName: string; daysInactive: number }[]
  inactiveClientsCount: number
  redFlags: RedFlagClient[]
}

/** Removes a check-in from the waiting ones after the trainer has answered it. */
export function withoutCheckin(dashboard: TrainerDashboard, checkinId: string): TrainerDashboard {
  const pendingCheckIns = dashboard.pendingCheckIns.filter(
    ({ checkInId }) => checkInId !== checkinId,
  )
  const answered = dashboard.pendingCheckIns.length - pendingCheckIns.length
  const { overview, pendingCheckInsCount } = dashboard
  return {
    ...dashboard,
    overview: { ...overview, pendingCheckIns: overview.pendingCheckIns - answered },
    pendingCheckIns,
    pendingCheckInsCount: pendingCheckInsCount - answered,
  }
}

const ON_START_PAGE: readonly TriageStatus[] = ['new', 'in_progress']

/** Changes the signals. Those that are put off or done leave the start page. */
export function changeSignals(
  dashboard: TrainerDashboard,
  change: (flag: RedFlag) => RedFlag,
): TrainerDashboard {
  const redFlags = dashboard.redFlags
    .map((client) => ({
      ...client,
      flags: client.flags
        .map(change)
        .filter(({ triageStatus }) => ON_START_PAGE.includes(triageStatus)),
    }))
    .filter(({ flags }) => flags.length > 0)
  return { ...dashboard, redFlags }
}
