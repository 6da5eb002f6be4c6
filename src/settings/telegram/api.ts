/*
 * Requests for the client's own messenger connection. Connecting returns a deep link; whether the
 * user finished there shows only in the status.
 */
import { apiClient, readJson, readVoid } from '@/core/http'
import type { TelegramConnectResult, TelegramStatus } from '@/domain/trainer'

export const getMyTelegramStatus = (): Promise<TelegramStatus> =>
  readJson(apiClient.get('my/telegram/status'))

export const connectMyTelegram = (): Promise<TelegramConnectResult> =>
  readJson(apiClient.post('my/telegram/connect'))

export const disconnectMyTelegram = (): Promise<void> =>
  readVoid(apiClient.post('my/telegram/disconnect'))
