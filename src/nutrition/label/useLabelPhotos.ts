/*
 * Takes a photo for a slot, prepares it on the device and uploads it to the current scanner
 * session. A barcode photo is classified and looked up first; if its product is already known, the
 * id goes to `onKnown` and that photo isn't uploaded. A new photo for a slot aborts the work on
 * the former one, and the session's signal aborts the work on all slots. Messages and faults go
 * into the refs that the session shares.
 */
import { computed, reactive, ref } from 'vue'

import { ExplainedError } from '@/core/errors'
import type { LabelSlot } from '@/domain/labelScan'
import { useCameraCapture } from '@/media/useCameraCapture'

import { foodApi } from '../foodDiaryApi'
import { isOwnDiary, useDiaryScope } from '../scope'
import { classifyBarcodePhoto } from './barcodePhoto'
import { preparePhoto, sendEvidence } from './evidence'
import { foodScannerApi } from './foodScannerApi'
import { isOnItsWay, LABEL_SLOTS, type LabelPhoto } from './slots'
import type { ScannerSession } from './useScannerSession'

const REFUSALS = {
  promptpay: 'Это платёжный PromptPay QR. Снимок остался на устройстве и не был отправлен.',
  non_product_qr: 'Это не товарный QR. Снимок остался на устройстве и не был отправлен.',
}

/** Each photo of the package is uploaded as soon as it is taken. */
export function useLabelPhotos(session: ScannerSession, onKnown: (foodId: string) => void) {
  const scope = useDiaryScope()
  const { capture: takePhoto } = useCameraCapture()
  const photos = reactive<Record<LabelSlot, LabelPhoto>>({
    front: { state: 'empty' },
    barcode: { state: 'empty' },
    nutrition: { state: 'empty' },
    ingredients: { state: 'empty' },
  })
  /** The product's code, read from the photo on this device. */
  const gtin = ref<string | null>(null)
  // One controller per slot, so retaking one photo leaves the uploads of the other slots running.
  const latest: Partial<Record<LabelSlot, AbortController>> = {}
  let latestSlot: LabelSlot = 'front'

  /** Looks up the photo's barcode. Rejects photos of QR codes that belong to no product. */
  async function findKnownFood(photo: File, signal: AbortSignal): Promise<string | undefined> {
    // Dropped first, so a retake that can't be read doesn't keep the code of the photo it
    // replaces.
    gtin.value = null
    const code = await classifyBarcodePhoto(photo)
    // The classifier isn't given the signal, so work on a replaced photo has to stop here before
    // it writes `gtin`.
    signal.throwIfAborted()
    // Without a readable code the photo is still uploaded: `send` takes undefined as "not known".
    if (code.kind === 'invalid') return undefined
    if (code.kind !== 'product') throw new ExplainedError(REFUSALS[code.kind])

    gtin.value = code.gtin
    // Asked for a client, the service would find the trainer's own foods.
    const food = isOwnDiary(scope.value)
      ? await foodApi.getFoodByBarcode(code.gtin).catch(() => null)
      : null
    signal.throwIfAborted()
    if (food?.foodId) {
      session.info.value = 'Этот штрих-код уже привязан к продукту.'
      return food.foodId
    }
    const card = await foodScannerApi.resolve(code.gtin)
    signal.throwIfAborted()
    if (card) session.info.value = 'Товар уже есть в каталоге.'
    return card?.catalogItemId
  }

  async function send(sessionId: string, slot: LabelSlot, taken: File): Promise<void> {
    latest[slot]?.abort()
    const work = (latest[slot] = new AbortController())
    const signal = AbortSignal.any([session.signal, work.signal])
    session.fault.value = ''
    photos[slot] = { state: 'preparing' }
    try {
      const file = await preparePhoto(taken, slot)
      signal.throwIfAborted()
      const foodId = slot === 'barcode' ? await findKnownFood(file, signal) : undefined
      // The slot stays 'preparing' after this return, so `areComplete` remains false once a known
      // product was found.
      if (foodId) return onKnown(foodId)

      // The file is set after the barcode check, so a refused photo never gets this far.
      photos[slot] = { state: 'uploading', file }
      await sendEvidence({ sessionId, slot, photo: file, signal })
      photos[slot].state = 'committed'
      session.info.value = gtin.value
        ? 'GTIN подтверждён локально. Снимок защищён и принят сервером.'
        : 'Снимок принят. Если GTIN не распознан локально, результат уйдёт на проверку.'
    } catch (error) {
      // An aborted run leaves the slot alone, since a newer photo may already own its state.
      if (signal.aborted) return
      photos[slot] = { state: 'error' }
      session.fail(error, 'Не удалось подготовить или загрузить снимок. Сделайте его ещё раз.')
    }
  }

  async function capture(slot: LabelSlot): Promise<void> {
    latestSlot = slot
    const taken = await takePhoto({ source: 'camera', longestSide: 2400 }) // for small print
    // The camera may answer after another slot was chosen or the session was closed; such a photo
    // is dropped.
    if (taken && session.id.value && latestSlot === slot) await send(session.id.value, slot, taken)
  }

  /** All required photos have arrived, and no optional one is being uploaded. */
  const areComplete = computed(() =>
    LABEL_SLOTS.every(({ slot, isOptional }) =>
      isOptional ? !isOnItsWay(photos[slot]) : photos[slot].state === 'committed',
    ),
  )
  return { photos, gtin, capture, areComplete }
}
