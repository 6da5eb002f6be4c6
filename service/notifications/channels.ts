import type { ClientRow } from '../people'
import { pushRegistrations } from '../push/registrations'
import { isTelegramConnected } from '../telegram/telegram'

/** Where a client can be told something outside the application. */
export const channelsOf = ({ accountId }: Pick<ClientRow, 'accountId'>) => ({
  hasTelegram: isTelegramConnected(accountId),
  hasPush:
    accountId !== null &&
    pushRegistrations.find((device) => device.accountId === accountId) !== undefined,
})
