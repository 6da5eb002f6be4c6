import { useQuery } from '@tanstack/vue-query'

import { useWrite } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'

import { connectMyTelegram, disconnectMyTelegram, getMyTelegramStatus } from './api'
import { useConnectTelegram } from './useConnectTelegram'

const FIVE_MINUTES = 300_000

const statusKey = queryKeys.my.telegramStatus()
/** Each schedule says where its reminders go. */
const schedulesKey = queryKeys.my.checkinSchedules()

export const useMyTelegramStatus = () =>
  useQuery({ queryKey: statusKey, queryFn: getMyTelegramStatus, staleTime: FIVE_MINUTES })

export const useConnectMyTelegram = () =>
  useConnectTelegram(connectMyTelegram, statusKey, [schedulesKey])

export const useDisconnectMyTelegram = () =>
  useWrite(disconnectMyTelegram, () => [statusKey, schedulesKey], 'Не удалось отключить Telegram')
