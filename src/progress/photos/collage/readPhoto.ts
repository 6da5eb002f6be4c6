import { getIdentitySignal } from '@/core/identityChange'
import type { ProgressPhoto } from '@/domain/progress'
import { reducePhoto } from '@/media/reducePhoto'

const SIZE = { longestSide: 2048, quality: 0.95 }

async function fetchPhoto(url: string): Promise<Blob> {
  // Bypass the cache: the gallery's copy was loaded without CORS, so its pixels can't be read.
  const answer = await fetch(url, { cache: 'reload', signal: getIdentitySignal() })
  if (!answer.ok) throw new Error(`A photo was answered with ${answer.status}`)
  const photo = await reducePhoto(new File([await answer.blob()], 'photo'), SIZE)
  if (!photo) throw new Error('A photo is no picture to this browser')
  return photo
}

export type ReadPhoto = (photo: ProgressPhoto) => Promise<Blob>

/** Fetches each photo once and keeps it compressed: decoded photos would fill a phone's memory. */
export function createPhotoReader(): ReadPhoto {
  const photos = new Map<string, Promise<Blob>>()
  return ({ id, url }) => {
    const photo = photos.get(id) ?? fetchPhoto(url)
    photos.set(id, photo)
    photo.catch(() => photos.delete(id))
    return photo
  }
}
