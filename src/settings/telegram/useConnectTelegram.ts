import { useMutation, useQueryClient, type QueryKey } from '@tanstack/vue-query'
import { useIntervalFn } from '@vueuse/core'
import { getCurrentScope } from 'vue'

import { invalidate } from '@/core/queryHooks'
import type { TelegramConnectResult, TelegramStatus } from '@/domain/trainer'
import { toast } from '@/ui/toast'

const CHECK_INTERVAL = 3000
const MOST_CHECKS = 20

/** Some browsers refuse a window that opens too long after the press: then it takes another one. */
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
 * People finish connecting in the messenger, and only the service hears of it: the status is asked
 * for until it says so. What depends on a connection is loaded again then.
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

  /** Whoever comes back, or opens the page again, has the status asked for at once. */
  const expectChange = () =>
    queryClient.invalidateQueries({ queryKey: statusKey, refetchType: 'none' })

  async function checkStatus(): Promise<void> {
    if (checks === MOST_CHECKS) return pause()
    checks += 1
    // On a slow connection each check would otherwise cancel the one before, and none would end.
    await queryClient.invalidateQueries({ queryKey: statusKey }, { cancelRefetch: false })
    const status = queryClient.getQueryData<TelegramStatus>(statusKey)
    if (!status?.isConnected) return expectChange()
    if (!isActive.value) return
    pause()
    invalidate(queryClient, dependentKeys)
  }

  return useMutation({
    mutationFn: connect,
    meta: { failure: 'Не удалось подключить Telegram' },
    onSuccess({ deepLinkUrl }) {
      if (!screen?.active) return
      openMessenger(deepLinkUrl)
      checks = 0
      resume()
      void expectChange()
    },
  })
}
