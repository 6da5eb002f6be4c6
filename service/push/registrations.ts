import { table, type Row } from '../store'

/** A device registered for pushes. */
export interface PushRegistration extends Row {
  accountId: string
  /** The device's push token. */
  token: string
  platformValue: number
  userAgent: string
  createdOnUtc: string
}

export const pushRegistrations = table<PushRegistration>('pushRegistrations')
