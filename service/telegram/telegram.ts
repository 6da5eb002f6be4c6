import { randomUUID } from 'node:crypto'

import { table, type Row } from '../store'

/** An account's connection to the Telegram bot. Its id is the account's. */
interface TelegramLink extends Row {
  /** Part of the address that opens the bot. */
  code: string
  isConnected: boolean
}

export const telegramLinks = table<TelegramLink>('telegramLinks')

export function isTelegramConnected(accountId: string | null): boolean {
  return telegramLinks.get(accountId ?? '')?.isConnected ?? false
}

export function createTelegramLink(accountId: string): TelegramLink {
  return telegramLinks.put({ id: accountId, code: randomUUID(), isConnected: false })
}
