import { useQueryClient, type QueryKey } from '@tanstack/vue-query'
import { getCurrentScope } from 'vue'

import { isNative } from '@/core/platform'
import { invalidate, useWrite } from '@/core/queryHooks'
import type { TelegramConnectResult, TelegramStatus } from '@/domain/trainer'
import { toast } from '@/ui/toast'

import { CHECK_INTERVAL, MOST_CHECKS, useStatusPolling } from '../useStatusPolling'

/** Browsers block a window that is opened too long after the click; then a toast offers a button for it. */
function openMessenger(url: string): void {
  if (isNative()) return location.assign(url) // the shell hands it to the system, and the page stays
  const messenger = window.open(url, '_blank')
  if (messenger) {
    messenger.opener = null
    return
  }
  toast.info('Браузер не открыл Telegram', {
    duration: CHECK_INTERVAL * MOST_CHECKS,
    action: { label: 'Открыть', onClick: () => openMessenger(url) },
  })
}

/**
 * Connects the messenger, which the user finishes there. The queries under `dependentKeys` are then
 * reloaded.
 */
export function useConnectTelegram(
  connect: () => Promise<TelegramConnectResult>,
  statusKey: QueryKey,
  dependentKeys: readonly QueryKey[] = [],
) {
  const queryClient = useQueryClient()
  const screen = getCurrentScope()
  const { start } = useStatusPolling<TelegramStatus>({
    statusKey,
    isDone: ({ isConnected }) => isConnected,
    whenDone: () => invalidate(queryClient, dependentKeys),
  })

  return useWrite({
    async write() {
      const { deepLinkUrl } = await connect()
      if (!screen?.active) return
      openMessenger(deepLinkUrl)
      start()
    },
    ifLost: 'sendAgain',
    failure: 'Не удалось подключить Telegram',
  })
}
