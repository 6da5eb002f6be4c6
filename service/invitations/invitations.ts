/*
 * Stores clients' invitations and keeps them usable. An invitation is open until it is accepted or
 * its expiry date passes; neither state is stored as such but derived from the two dates. Renewing
 * moves the expiry date and keeps the code, while inviting creates a new code.
 */
import { randomBytes, randomUUID } from 'node:crypto'

import { type Invitation, InvitationStatus } from '@/domain/invitation'

import { table } from '../store'

const VALID_DAYS = 14
const DAY = 86_400_000

export interface InvitationRow extends Omit<Invitation, 'statusId'> {
  clientId: string
  createdOnUtc: string
  acceptedOnUtc: string | null
}

export const invitations = table<InvitationRow>('invitations')

/**
 * The exact moment of expiry already counts as expired.
 */
export const isExpired = ({ expiryDate }: InvitationRow): boolean =>
  Date.parse(expiryDate) <= Date.now()

export const expiryAfter = (instant: number): string =>
  new Date(instant + VALID_DAYS * DAY).toISOString()

/**
 * Acceptance outweighs expiry: an invitation used in time stays accepted after its date has
 * passed.
 */
export function describeInvitation(row: InvitationRow): Invitation {
  const { id, code, expiryDate } = row
  const openStatus = isExpired(row) ? InvitationStatus.Expired : InvitationStatus.Pending
  return {
    id,
    code,
    expiryDate,
    statusId: row.acceptedOnUtc ? InvitationStatus.Accepted : openStatus,
  }
}

export function latestInvitationOf(clientId: string): InvitationRow | undefined {
  return invitations
    .filter((invitation) => invitation.clientId === clientId)
    .sort((a, b) => b.createdOnUtc.localeCompare(a.createdOnUtc))
    .at(0)
}

export function invite(clientId: string): void {
  // One instant serves both dates, so the invitation lasts exactly 14 days from its creation.
  const now = Date.now()
  invitations.put({
    id: randomUUID(),
    clientId,
    code: randomBytes(9).toString('base64url'),
    createdOnUtc: new Date(now).toISOString(),
    expiryDate: expiryAfter(now),
    acceptedOnUtc: null,
  })
}

/** Prolongs the invitation, so that its existing link works again. */
export function renew(invitation: InvitationRow): void {
  // The 14 days count from now, not from the old expiry date.
  invitations.update(invitation.id, { expiryDate: expiryAfter(Date.now()) })
}

/** Makes sure that the client has a valid invitation. */
export function ensureInvitation(clientId: string): void {
  // An accepted invitation is replaced by a new one, an expired one is prolonged, and one that is
  // still open stays untouched.
  const latest = latestInvitationOf(clientId)
  if (!latest || latest.acceptedOnUtc) invite(clientId)
  else if (isExpired(latest)) renew(latest)
}
