import { table, type Row } from '../store'

/** A device that may be told things. */
export interface PushRegistration extends Row {
  accountId: string
  /** Where the device listens. */
  token: string
  platformValue: number
  userAgent: string
  createdOnUtc: string
}

export const pushRegistrations = table<PushRegistration>('pushRegistrations')
