import { fullName, type ClientRow } from '../people'
import { tellTrainer, type TrainerNews } from './notifications'

export interface Days {
  from: string
  /** Not included: it isn't over yet. */
  today: string
}

export const isWithin = (date: string, { from, today }: Days): boolean =>
  date >= from && date < today

/** Early in the morning, about what did or didn't happen until then. */
export const morningOf = (date: string): string => `${date}T06:00:00.000Z`

interface Morning extends Pick<TrainerNews, 'type' | 'entityId'> {
  date: string
  about?: string
}

export function tellInTheMorning(
  client: ClientRow,
  days: Days,
  { date, about, ...news }: Morning,
): void {
  if (!isWithin(date, days)) return
  const body = [fullName(client), about].filter(Boolean).join(': ')
  const now = new Date().toISOString() // today's morning may not have come yet
  const at = morningOf(date) < now ? morningOf(date) : now
  tellTrainer(client, { ...news, body, at, occasion: date })
}
