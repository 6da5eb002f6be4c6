/*
 * Follows a deletion for as long as a page shows it. The token comes from the link, else from the
 * stored receipt, else from a recovery. Each answer sets one timeout that both spaces the polls
 * and serves as the cool-down during which `retry` does nothing. Polling ends with a completed
 * deletion or a 401, and pauses at a failed one until the user retries.
 */
import { onMounted, onUnmounted, readonly, ref } from 'vue'

import { ApiError } from '@/core/errors'
import type { AccountDeletionStatus } from '@/domain/accountDeletion'

import { accountDeletionsApi } from './api'
import { accountDeletionReceiptStore } from './receiptStore'

const POLL_INTERVAL = 120_000
/**
 * Caps the wait at 32 times the interval: 120 seconds become at most 3,840, or 64 minutes.
 */
const MOST_DOUBLINGS = 5

const NO_CODE = 'Откройте ссылку с кодом из подтверждения удаления.'
const INVALID_CODE = 'Код недействителен или срок его действия истёк. Обратитесь в поддержку.'
const NO_STATUS = 'Проверим позже. Сейчас не удалось получить статус.'
const TOO_MANY_RECOVERIES = 'Проверим позже. Слишком много попыток восстановления.'
const NOT_RECOVERED =
  'Не удалось восстановить код. Откройте сохранённую ссылку или обратитесь в поддержку.'

/**
 * Reads the status token from the stored receipt. If the answer with the token was lost, asks for it again
 * by the recovery secret.
 */
async function findStatusToken(): Promise<string | undefined> {
  const receipt = await accountDeletionReceiptStore.read()
  if (!receipt || receipt.statusToken) return receipt?.statusToken
  const recovered = await accountDeletionsApi.recover(receipt.recoverySecret)
  // Stored, so that the next visit finds the token without another recovery.
  await accountDeletionReceiptStore.saveReceipt(recovered)
  return recovered.statusToken
}

/** Polls the deletion's status while the page is open; failures double the interval. */
export function useDeletionStatus(linkedToken: string | null) {
  const status = ref<AccountDeletionStatus | null>(null)
  const message = ref('Проверяем статус…')
  const isFetching = ref(false)
  const isCoolingDown = ref(false)
  let statusToken = linkedToken
  let failures = 0
  let isGone = false
  let timer: ReturnType<typeof setTimeout> | undefined

  function schedule(wait: number): void {
    isCoolingDown.value = true
    timer = setTimeout(() => {
      // Has to be lifted before `ask`, which returns at once during a cool-down.
      isCoolingDown.value = false
      // After a failed deletion the timeout just makes `retry` possible again.
      if (status.value?.status !== 'Failed') void ask('status')
    }, wait)
  }

  function handleFailure(error: unknown): void {
    if (error instanceof ApiError && error.status === 401) {
      // No timeout is set here, so a rejected token ends the polling. Other failures keep the last
      // known status on display.
      status.value = null
      message.value = INVALID_CODE
      return
    }
    failures += 1
    message.value = NO_STATUS
    // The first failure waits 240 seconds, the second 480; a success resets the count.
    schedule(POLL_INTERVAL * 2 ** Math.min(failures, MOST_DOUBLINGS))
  }

  async function ask(question: 'status' | 'retry'): Promise<void> {
    if (isGone || isFetching.value || isCoolingDown.value || !statusToken) return
    isFetching.value = true
    try {
      const answer = await accountDeletionsApi[question](statusToken)
      // A timeout set after the page has gone would escape the `clearTimeout` in `onUnmounted`.
      if (isGone) return
      status.value = answer
      message.value = ''
      failures = 0
      if (answer.status !== 'Completed') schedule(POLL_INTERVAL)
    } catch (error) {
      if (!isGone) handleFailure(error)
    } finally {
      isFetching.value = false
    }
  }

  onMounted(async () => {
    try {
      statusToken ||= (await findStatusToken()) ?? null
      if (statusToken) await ask('status')
      else message.value = NO_CODE
    } catch (error) {
      const isTooMany = error instanceof ApiError && error.status === 429
      message.value = isTooMany ? TOO_MANY_RECOVERIES : NOT_RECOVERED
    }
  })

  onUnmounted(() => {
    isGone = true
    clearTimeout(timer)
  })

  return {
    status: readonly(status),
    message: readonly(message),
    isFetching: readonly(isFetching),
    isCoolingDown: readonly(isCoolingDown),
    retry: () => ask('retry'),
  }
}
