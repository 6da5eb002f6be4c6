/*
 * Turns submitted label photos into foods by polling the session table. `workOnLabels` starts a
 * loop that takes one due session at a time, reads its photos and stores what `publish` returns. A
 * complete reading leads to a new or already published food; anything else becomes NeedsReview
 * with its reasons. A session stays in Reading until its result is stored, so a failed round
 * leaves it to be taken again.
 */
import { randomUUID } from 'node:crypto'

import type { Store } from '../../store'
import { findPublished, isSameBarcode, keepFood } from '../foods'
import { readPhotos, type ReadLabel } from './readPhotos'
import { labelSessions, type LabelSession } from './sessions'

/** Milliseconds that the recognition takes, so that its progress is visible. */
const READING_TIME = 800

const findGaps = ({ gtin, name, macrosPer100, quantityUnit }: ReadLabel): string[] => [
  ...(gtin ? [] : ['BarcodeNotRead']),
  ...(name ? [] : ['NameMissing']),
  ...(macrosPer100 && quantityUnit ? [] : ['NutritionFactsMissing']),
]

/** Publishes the food for the trainer's clients, unless the barcode has one already. */
function publish(session: LabelSession, { brand, ...parsed }: ReadLabel): Partial<LabelSession> {
  const { clientGtin, practiceId } = session
  const { gtin, name, macrosPer100, quantityUnit, servingAmount } = parsed
  // Codes are compared only when both exist; a missing scanned code is reported by `findGaps`
  // instead.
  const isOther = gtin !== null && clientGtin !== null && !isSameBarcode(gtin, clientGtin)
  if (!gtin || !name || !macrosPer100 || !quantityUnit || isOther) {
    const gateReasons = isOther ? ['BarcodeDiffers'] : findGaps({ brand, ...parsed })
    return { status: 'NeedsReview', parsed, gateReasons }
  }
  const card = { id: randomUUID(), brand, macrosPer100, servingAmount, quantityUnit }
  const food = findPublished(session, gtin) ?? keepFood(name, card, { practiceId, barcode: gtin })
  return { status: 'Published', parsed, catalogItemId: food.id }
}

/** Reads submitted labels in the background, also after a restart. */
export function workOnLabels(store: Store): void {
  // Without a submission time the parse gives NaN, so the comparison is false.
  const isDue = ({ status, submittedOnUtc }: LabelSession): boolean =>
    status === 'Reading' && Date.now() - Date.parse(submittedOnUtc ?? '') > READING_TIME

  async function readNext(): Promise<void> {
    const session = labelSessions.find(isDue)
    if (session) {
      const label = await readPhotos(session)
      await store.transaction(async () => {
        // The photos are read outside the transaction and the session may be cancelled meanwhile,
        // hence the second look at its status.
        const current = labelSessions.get(session.id)
        if (current?.status === 'Reading') labelSessions.update(session.id, publish(current, label))
        return true
      })
    }
    // Set only once the round has ended, so rounds never overlap.
    setTimeout(keepReading, 200).unref()
  }

  function keepReading(): void {
    readNext().catch((error: unknown) => {
      console.error('Reading a label', error)
      setTimeout(keepReading, 5000).unref()
    })
  }
  keepReading()
}
