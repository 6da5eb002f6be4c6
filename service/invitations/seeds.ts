import { addDays } from '../dates'
import { idFor } from '../ids'
import { clientId } from '../seeds/person'
import { expiryAfter, invitations } from './invitations'

interface Story {
  sent: number
  /** The link was opened, but the sign-up wasn't completed. */
  accepted?: number
}

/** By the links' codes. Values are days before today. */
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
