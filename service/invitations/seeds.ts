import { addDays } from '../dates'
import { idFor } from '../ids'
import { clientId } from '../seeds/person'
import { expiryAfter, invitations } from './invitations'

interface Story {
  sent: number
  /** The day on which the invitation was used: its link no longer works. */
  accepted?: number
}

/** Invitations by the code in their link. The numbers are days before today. */
const stories: Record<string, Story> = {
  polina: { sent: 2 },
  ruslan: { sent: 6, accepted: 5 },
  zhanna: { sent: 41 },
}

export function seedInvitations(today: string): void {
  for (const [key, { sent, accepted }] of Object.entries(stories)) {
    const createdOnUtc = `${addDays(today, -sent)}T10:20:00.000Z`
    invitations.put({
      id: idFor('invitation', key),
      clientId: clientId(key),
      code: key,
      createdOnUtc,
      expiryDate: expiryAfter(Date.parse(createdOnUtc)),
      acceptedOnUtc: accepted ? `${addDays(today, -accepted)}T18:05:00.000Z` : null,
    })
  }
}
