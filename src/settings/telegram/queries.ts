/*
 * Builds the same three hooks, for status, connecting and disconnecting, once for trainers and
 * once for clients. Private helpers hold the common behaviour, and the two sides differ in their
 * requests and query keys.
 */
import { useQuery, type QueryKey } from '@tanstack/vue-query'

import { useWrite } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { TelegramStatus } from '@/domain/trainer'

import { trainerProfileApi } from '../api'
import { connectMyTelegram, disconnectMyTelegram, getMyTelegramStatus } from './api'
import { useConnectTelegram } from './useConnectTelegram'

const FIVE_MINUTES = 300_000

const useTelegramStatus = (queryKey: QueryKey, queryFn: () => Promise<TelegramStatus>) =>
  useQuery({ queryKey, queryFn, staleTime: FIVE_MINUTES })

const useDisconnectTelegram = (
  disconnect: () => Promise<void>,
  readStatus: () => Promise<TelegramStatus>,
  staleKeys: readonly QueryKey[],
) =>
  useWrite({
    write: disconnect,
    // When the answer was lost, the status decides whether the messenger is disconnected.
    wasDone: async () => !(await readStatus()).isConnected,
    listStale: () => staleKeys,
    failure: 'Не удалось отключить Telegram',
  })

const trainerKey = queryKeys.trainer.telegramStatus()
/**
 * These functions are called without their object from here on, so they must not rely on `this`.
 */
const { getTelegramStatus, connectTelegram, disconnectTelegram } = trainerProfileApi

export const useTrainerTelegramStatus = () => useTelegramStatus(trainerKey, getTelegramStatus)

export const useConnectTrainerTelegram = () => useConnectTelegram(connectTelegram, trainerKey)

export const useDisconnectTrainerTelegram = () =>
  useDisconnectTelegram(disconnectTelegram, getTelegramStatus, [trainerKey])

const myKey = queryKeys.my.telegramStatus()
/** Reloaded when the messenger is connected or disconnected: schedules name the channel of reminders. */
const schedulesKey = queryKeys.my.checkinSchedules()

export const useMyTelegramStatus = () => useTelegramStatus(myKey, getMyTelegramStatus)

/**
 * The status key is polled while the user is in the messenger; the schedules are reloaded only
 * once the status says connected.
 */
export const useConnectMyTelegram = () =>
  useConnectTelegram(connectMyTelegram, myKey, [schedulesKey])

/**
 * Disconnecting needs no polling, so both keys become stale with the write itself.
 */
export const useDisconnectMyTelegram = () =>
  useDisconnectTelegram(disconnectMyTelegram, getMyTelegramStatus, [myKey, schedulesKey])
