import type { PublicBranding } from './onboarding'
import type { NewClientAccount } from './registration'

export const InvitationStatus = { Pending: 1, Accepted: 2, Expired: 3 } as const

/** The latest invitation of a client who has no account yet. */
export interface Invitation {
  id: string
  /** The last part of the link's address. */
  code: string
  /** Whatever is neither accepted nor expired counts as pending. */
  statusId: number
  /** After this date the invitation has expired, even if its status is still pending. */
  expiryDate: string
}

export type InvitationState = 'missing' | 'accepted' | 'expired' | 'pending'

export function getInvitationState(invitation: Invitation | null, now: Date): InvitationState {
  if (!invitation) return 'missing'
  const { statusId, expiryDate } = invitation
  if (statusId === InvitationStatus.Accepted) return 'accepted'
  const isOver = statusId === InvitationStatus.Expired || Date.parse(expiryDate) < now.getTime()
  return isOver ? 'expired' : 'pending'
}

/** What people see who open their invitation. */
export interface PublicInvitation extends PublicBranding {
  clientFirstName: string
  /** False once it has expired. */
  isValid: boolean
}

export type AcceptInvitationRequest = NewClientAccount
