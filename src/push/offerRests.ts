/*
 * Remembers for each owner id when an onboarding offer was dismissed, and tells whether its rest
 * still lasts. Putting an offer off stores the current time beside the other offer's and raises a
 * counter that the check reads, so computed values and templates using the check are evaluated
 * again.
 */
import { ref } from 'vue'

import { parseRecord } from '@/core/isRecord'
import { deviceValues } from '@/core/webStorage'

const DAY = 24 * 60 * 60 * 1000

/** How long a dismissed offer isn't shown again. */
const RESTS = { dialogDismissedAt: 14 * DAY, bannerDismissedAt: 3 * DAY } as const

type Offer = keyof typeof RESTS

/** Makes values read from the storage reactive. */
const changes = ref(0)

const keyOf = (ownerId: string): string => `palvano-push-onboarding:v1:${ownerId}`

const readAll = (ownerId: string) => parseRecord(deviceValues.read(keyOf(ownerId)))

export function isOfferPutOff(ownerId: string, offer: Offer): boolean {
  void changes.value
  const at = readAll(ownerId)?.[offer]
  // A missing or non-numeric time means not put off. The comparison is strict: a banner dismissed
  // exactly 3 days ago may be shown again.
  return typeof at === 'number' && Date.now() - at < RESTS[offer]
}

export function putOfferOff(ownerId: string, offer: Offer): void {
  deviceValues.write(keyOf(ownerId), JSON.stringify({ ...readAll(ownerId), [offer]: Date.now() }))
  changes.value += 1
}
