import { randomUUID } from 'node:crypto'

import type { OnboardingPhoto } from '@/domain/onboarding'

import { problem } from '../api/http'
import { removeFile, storeFile } from '../storage/files'
import { uploadRules } from '../storage/rules'
import { table, type Row, type Store } from '../store'

/** Of somebody who is about to sign up, by their attempt and the photo's slot in it. */
interface StartPhotoRow extends Row {
  linkId: string
  storageKey: string
  sentAt: number
}

const startPhotos = table<StartPhotoRow>('startPhotos')

const KEPT_FOR = 86_400_000

/** What files begin with, whatever they call themselves. */
const BEGINNINGS: Record<string, RegExp> = {
  jpg: /^\xFF\xD8\xFF/,
  png: /^\x89PNG\r\n/,
  webp: /^RIFF.{4}WEBP/s,
}

/** One try to sign up by one link. */
export interface Attempt {
  linkId: string
  uploadAttemptId: string
}

const idOf = ({ uploadAttemptId }: Attempt, slot: number): string => `${uploadAttemptId} ${slot}`

/** Takes the place of the photo that was in that slot before. */
export function keepPhoto(attempt: Attempt, slot: number, content: ArrayBuffer): string {
  if (content.byteLength > uploadRules['progress-photo'].maxBytes) {
    throw problem(413, { detail: 'Фото больше 5 МБ' })
  }
  const beginning = Buffer.from(content.slice(0, 12)).toString('latin1')
  const [extension] = Object.entries(BEGINNINGS).find(([, begin]) => begin.test(beginning)) ?? []
  if (!extension) throw problem(415, { detail: 'Допускаются только фото JPEG, PNG или WebP' })

  const id = idOf(attempt, slot)
  const former = startPhotos.get(id)
  if (former && former.linkId !== attempt.linkId) throw problem(409)
  const storageKey = `image/${randomUUID()}.${extension}`
  storeFile(storageKey, content)
  startPhotos.put({ id, linkId: attempt.linkId, storageKey, sentAt: Date.now() })
  if (former) removeFile(former.storageKey)
  return storageKey
}

/** From now on these photos are the client's; others of the attempt go as those of any other. */
export function takePhotos(attempt: Attempt, photos: readonly OnboardingPhoto[]): string[] {
  return photos.map(({ key, uploadSlot }) => {
    const id = idOf(attempt, uploadSlot)
    const photo = startPhotos.get(id)
    if (photo?.storageKey !== key || photo.linkId !== attempt.linkId) {
      throw problem(400, { detail: 'Фото не найдено. Загрузите его ещё раз.' })
    }
    startPhotos.remove(id)
    return key
  })
}

/** People who never came to the end leave no photos behind. */
export function forgetOldPhotos(store: Store): void {
  const forget = (): Promise<void> =>
    store.transaction(async () => {
      for (const { id, storageKey, sentAt } of startPhotos.all()) {
        if (Date.now() - sentAt < KEPT_FOR) continue
        startPhotos.remove(id)
        removeFile(storageKey)
      }
      return true
    })

  const visit = (): void => {
    forget().catch((error: unknown) => console.error('Photos of sign-ups', error))
  }
  visit()
  setInterval(visit, 60_000).unref()
}
