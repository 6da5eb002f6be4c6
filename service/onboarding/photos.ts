import { randomUUID } from 'node:crypto'

import type { OnboardingPhoto } from '@/domain/onboarding'

import { problem } from '../api/http'
import { removeFile, storeFile } from '../storage/files'
import { uploadRules } from '../storage/rules'
import { table, type Row, type Store } from '../store'

/** A photo uploaded before the sign-up is complete. Its id contains attempt and slot. */
interface StartPhotoRow extends Row {
  linkId: string
  storageKey: string
  sentAt: number
}

const startPhotos = table<StartPhotoRow>('startPhotos')

const KEPT_FOR = 86_400_000

/** First bytes by type, since a file's declared type may be wrong. */
const BEGINNINGS: Record<string, RegExp> = {
  jpg: /^\xFF\xD8\xFF/,
  png: /^\x89PNG\r\n/,
  webp: /^RIFF.{4}WEBP/s,
}

/** One attempt to sign up by a link. */
export interface Attempt {
  linkId: string
  uploadAttemptId: string
}

const idOf = ({ uploadAttemptId }: Attempt, slot: number): string => `${uploadAttemptId} ${slot}`

/** Replaces the slot's former photo. */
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

/** Assigns the photos to the new client. Other photos of the attempt are deleted later. */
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

/** Deletes photos of abandoned sign-ups. */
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
