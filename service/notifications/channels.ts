import type { ClientRow } from '../people'
import { pushRegistrations } from '../push/registrations'
import { isTelegramConnected } from '../telegram/telegram'

/** The client's channels for messages outside the application. */
export const channelsOf = ({ accountId }: Pick<ClientRow, 'accountId'>) => ({
  hasTelegram: isTelegramConnected(accountId),
  hasPush:
    accountId !== null &&
    pushRegistrations.find((device) => device.accountId === accountId) !== undefined,
})
