/*
 * Holds a longer and a shorter Russian text for each state of the background signal, to be looked
 * up by status.
 */
import type { RestTimerSignalStatus } from './types'

interface SignalTexts {
  description: string
  summary: string
}

/**
 * The Record type makes the compiler demand an entry for each status, so a new status can't be
 * added without its texts.
 */
export const SIGNAL_TEXTS: Record<RestTimerSignalStatus, SignalTexts> = {
  ready: {
    description: 'Фоновый сигнал включён',
    summary: 'Сигнал в фоне включён',
  },
  'best-effort': {
    description: 'Сигнал включён, но Android может задержать его',
    summary: 'Возможна задержка сигнала',
  },
  'permission-denied': {
    description: 'Уведомления запрещены в настройках устройства',
    summary: 'Нет доступа к уведомлениям',
  },
  unsupported: {
    description: 'Фоновый сигнал недоступен. После возврата время восстановится точно',
    summary: 'Сигнал в фоне недоступен',
  },
  'schedule-failed': {
    description: 'Сигнал не запланирован. Проверим снова при подключении',
    summary: 'Сигнал не запланирован',
  },
  idle: {
    description: 'Фоновый сигнал выключен',
    summary: 'Сигнал в фоне выключен',
  },
}
