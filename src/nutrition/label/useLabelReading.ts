/*
 * Submits the session's photos for reading, then polls the session until it has a final status or
 * the time is up. The result leaves in one of three ways: the id of a published product, a review
 * with the values read so far, or a fault text in the session. `submit` needs a session id and
 * ignores calls while another one is running.
 */
import { ref, type Ref } from 'vue'

import { wait } from '@/core/timeout'
import type { FoodScannerSession, LabelScanReview } from '@/domain/labelScan'

import { foodScannerApi } from './foodScannerApi'
import type { ScannerSession } from './useScannerSession'

/**
 * Polling ends at these; with another status the label counts as still being read.
 */
const FINAL_STATUSES: readonly FoodScannerSession['status'][] = [
  'Published',
  'NeedsReview',
  'Cancelled',
  'Revoked',
]
const PAUSE = 1500
const LONGEST_READING = 90_000

async function awaitReading(sessionId: string, signal: AbortSignal): Promise<FoodScannerSession> {
  const startedAt = performance.now()
  // The limit is checked before each request, so a slow answer or the last pause can carry the
  // wait a little past 90 seconds.
  while (performance.now() - startedAt < LONGEST_READING) {
    const session = await foodScannerApi.getSession(sessionId)
    signal.throwIfAborted()
    if (FINAL_STATUSES.includes(session.status)) return session
    await wait(PAUSE, signal)
  }
  throw new Error('The label is still being read')
}

/**
 * The code read on this device wins over those from the service. The net amount replaces a missing
 * serving: with no serving amount and a net amount of 330, the review gets 330.
 */
const toReview = (
  { parsed, clientGtin, gateReasons }: FoodScannerSession,
  gtin: string | null,
): LabelScanReview => ({
  gtin: gtin ?? parsed?.gtin ?? clientGtin,
  name: parsed?.name ?? null,
  macrosPer100: parsed?.macrosPer100 ?? null,
  quantityUnit: parsed?.quantityUnit ?? null,
  servingAmount: parsed?.servingAmount ?? parsed?.netAmount ?? null,
  gateReasons: gateReasons ?? [],
})

interface ReadingEnds {
  onPublished: (foodId: string) => void
  onReview: (review: LabelScanReview) => void
}

export function useLabelReading(
  { id, info, fault, fail, signal }: ScannerSession,
  gtin: Readonly<Ref<string | null>>,
  { onPublished, onReview }: ReadingEnds,
) {
  const isSubmitting = ref(false)
  // One key for all tries: after a lost answer the service doesn't read the photos again.
  const idempotencyKey = crypto.randomUUID()

  function tell(session: FoodScannerSession): void {
    if (session.status === 'Published' && session.catalogItemId) {
      onPublished(session.catalogItemId)
    } else if (session.status === 'NeedsReview') {
      info.value =
        'Этикетка прочитана не полностью. Откроем форму продукта с тем, что удалось распознать.'
      onReview(toReview(session, gtin.value))
    } else {
      info.value = ''
      fault.value = 'Сессия была остановлена. Новая карточка не опубликована.'
    }
  }

  async function submit(): Promise<void> {
    if (!id.value || isSubmitting.value) return
    isSubmitting.value = true
    fault.value = ''
    info.value = 'Сервер повторно читает этикетку…'
    try {
      await foodScannerApi.submit(id.value, { idempotencyKey, clientGtin: gtin.value })
      signal.throwIfAborted()
      tell(await awaitReading(id.value, signal))
    } catch (error) {
      fail(error, 'Не удалось получить результат. Снимки не публикуются без серверной проверки.')
    } finally {
      // Released after a failure, too, so the next try can go out with the same key.
      isSubmitting.value = false
    }
  }
  return { isSubmitting, submit }
}
