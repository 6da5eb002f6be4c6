/*
 * Implements sharing for the native shell. Links go to the system's share dialog, while files
 * travel as base64 text, because the bridge to native code carries no blobs. An exported file is
 * saved to the gallery on Android and offered in the share dialog elsewhere.
 */
import { isAndroid } from '@/core/platform'
import type { NativeShare, ShareableFile } from '@/runtime/share'

import { Media, PalvanoFiles, Share } from './plugins'

/**
 * Exactly 26,214,400 bytes still pass; base64 makes about 35 million characters of them.
 */
const LARGEST_FILE = 25 * 1024 * 1024
const ALBUM = 'Palvano'

function readAsDataUrl(blob: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader()
    reader.addEventListener('load', () => resolve(String(reader.result)))
    reader.addEventListener('error', () => reject(new Error('FileReader failed')))
    reader.readAsDataURL(blob)
  })
}

async function shareFile({
  blob,
  filename: name,
  mimeType,
}: ShareableFile): Promise<'shared' | 'cancelled'> {
  // Checked before reading, so that an oversized file is never encoded in memory.
  if (blob.size > LARGEST_FILE) throw new Error('Файл превышает лимит 25 МиБ')
  // Keeps what follows the comma: 'data:text/plain;base64,SGk=' gives 'SGk='.
  const [, base64 = ''] = (await readAsDataUrl(blob)).split(',')
  const { shared } = await PalvanoFiles.shareBytes({ name, mimeType, base64 })
  return shared ? 'shared' : 'cancelled'
}

/** Checks the path too, since other applications may have an album of the same name. */
async function findAlbum(): Promise<string | undefined> {
  try {
    const [{ path }, { albums }] = await Promise.all([Media.getAlbumsPath(), Media.getAlbums()])
    const own = albums.find(({ name, identifier }) => name === ALBUM && identifier.startsWith(path))
    if (own) return own.identifier
    await Media.createAlbum({ name: ALBUM }).catch(() => undefined) // fails for an existing empty album
    return `${path}/${ALBUM}`
  } catch (error) {
    // Without an album the photo is still saved, only with no album identifier.
    console.warn('resolve gallery album failed:', error)
    return undefined
  }
}

async function saveToGallery({ blob, filename, mimeType }: ShareableFile): Promise<'saved'> {
  const albumIdentifier = await findAlbum()
  // The blob is wrapped again so that the data URL names `mimeType`, whatever type the blob had.
  // 'plan.v2.png' is saved as 'plan.v2-' and the time in milliseconds.
  await Media.savePhoto({
    path: await readAsDataUrl(new Blob([blob], { type: mimeType })),
    albumIdentifier,
    // With a time, since a second file of the same name would replace the first.
    fileName: `${filename.replace(/\.[^.]*$/, '')}-${Date.now()}`,
  })
  return 'saved'
}

export const nativeShare: NativeShare = {
  shareUrl: (link) => Share.share({ ...link, dialogTitle: 'Поделиться приглашением' }),
  shareFile,
  exportFile: (file) => (isAndroid() ? saveToGallery(file) : shareFile(file)),
}
