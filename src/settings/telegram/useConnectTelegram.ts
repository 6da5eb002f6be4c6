import { useQueryClient, type QueryKey } from '@tanstack/vue-query'
import { useIntervalFn } from '@vueuse/core'
import { getCurrentScope } from 'vue'

import { invalidate, useWrite } from '@/core/queryHooks'
import type { TelegramConnectResult, TelegramStatus } from '@/domain/trainer'
import { toast } from '@/ui/toast'

const CHECK_INTERVAL = 3000
const MOST_CHECKS = 20

/** Browsers block a window that is opened too long after the click; then a toast offers a button for it. */
function openMessenger(url: string): void {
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
 * Connects the messenger. The user finishes it there and only the service is notified, so the status is
 * polled until it is connected. Then the queries under `dependentKeys` are reloaded.
 */
export function useConnectTelegram(
  connect: () => Promise<TelegramConnectResult>,
  statusKey: QueryKey,
  dependentKeys: readonly QueryKey[] = [],
) {
  const queryClient = useQueryClient()
  const screen = getCurrentScope()
  let checks = 0

  const { isActive, pause, resume } = useIntervalFn(checkStatus, CHECK_INTERVAL, {
    immediate: false,
  })

  /** Marks the status as stale, so that it is reloaded when the user returns to the page. */
  const expectChange = () =>
    queryClient.invalidateQueries({ queryKey: statusKey, refetchType: 'none' })

  async function checkStatus(): Promise<void> {
    if (checks === MOST_CHECKS) return pause()
    checks += 1
    // cancelRefetch: on a slow connection each check would cancel the previous one, and none would finish.
    await queryClient.invalidateQueries({ queryKey: statusKey }, { cancelRefetch: false })
    const status = queryClient.getQueryData<TelegramStatus>(statusKey)
    if (!status?.isConnected) return expectChange()
    if (!isActive.value) return
    pause()
    invalidate(queryClient, dependentKeys)
  }

  return useWrite({
    async write() {
      const { deepLinkUrl } = await connect()
      if (!screen?.active) return
      openMessenger(deepLinkUrl)
      checks = 0
      resume()
      void expectChange()
    },
    ifLost: 'sendAgain',
    failure: 'Не удалось подключить Telegram',
  })
}
