/** Whatever is neither accepted nor expired counts as pending. */
export const InvitationStatus = { Pending: 1, Accepted: 2, Expired: 3 } as const

/** The latest invitation of a client who has no account yet. */
export interface Invitation {
  id: string
  /** The last part of the link's address. */
  code: string
  statusId: number
  /** Past it the invitation has expired, whatever its status. */
  expiryDate: string
}
