import { fullName, type ClientRow } from '../people'
import { tellTrainer, type TrainerNews } from './notifications'

export interface Days {
  from: string
  /** No longer part of the period, since today isn't over. */
  today: string
}

export const isWithin = (date: string, { from, today }: Days): boolean =>
  date >= from && date < today

/** The time of the morning's notifications. */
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
  const now = new Date().toISOString() // earlier than 06:00, the notification gets the current time
  const at = morningOf(date) < now ? morningOf(date) : now
  tellTrainer(client, { ...news, body, at, occasion: date })
}
