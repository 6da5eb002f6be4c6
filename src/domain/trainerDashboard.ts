import type { RedFlagClient } from './redFlag'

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
