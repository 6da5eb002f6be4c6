import { parseUrl } from '../parseUrl'

export type MediaKind = 'image' | 'video' | 'audio'

export const MEDIA_KINDS: readonly MediaKind[] = ['image', 'video', 'audio']

export const ALLOWED_MEDIA_TYPES: Readonly<Record<MediaKind, readonly string[]>> = {
  image: ['image/jpeg', 'image/png', 'image/webp'],
  video: ['video/mp4', 'video/quicktime'],
  audio: ['audio/mpeg', 'audio/mp4', 'audio/webm', 'audio/ogg'],
}

const MEBIBYTE = 1024 * 1024

export const MAX_MEDIA_BYTES: Readonly<Record<MediaKind, number>> = {
  image: 5 * MEBIBYTE,
  video: 200 * MEBIBYTE,
  audio: 20 * MEBIBYTE,
}

/** "audio/webm;codecs=opus" gives "audio/webm". */
export function mimeBaseType(type: string): string {
  const base = (type.split(';')[0] ?? '').trim().toLowerCase()
  return base === 'audio/x-m4a' ? 'audio/mp4' : base // browsers call ".m4a" files so
}

export function mediaKindFromMime(baseType: string): MediaKind | undefined {
  return MEDIA_KINDS.find((kind) => baseType.startsWith(`${kind}/`))
}

/** Decides by the file extension, images being the default. */
export function mediaKindFromUrl(url: string): MediaKind {
  const path = parseUrl(url)?.pathname.toLowerCase() ?? ''
  if (/\.(mp4|mov)$/.test(path)) return 'video'
  if (/\.(mp3|m4a|ogg)$/.test(path)) return 'audio'
  if (path.endsWith('.webm')) return path.includes('/audio/') ? 'audio' : 'video'
  return 'image'
}

/** The first bytes of files. Audio is missing, since MP3 files have no fixed beginning. */
const BEGINNINGS: Partial<Record<MediaKind, RegExp>> = {
  image: /^(\xFF\xD8\xFF|\x89PNG|RIFF.{4}WEBP)/s,
  video: /^.{4}(ftyp|moov|mdat|wide|free|skip|pnot)/s,
}

/** `File.type` is derived from the file's name, so the content is checked. */
export async function hasMediaContent(file: File): Promise<boolean> {
  const kind = mediaKindFromMime(mimeBaseType(file.type))
  const beginning = kind && BEGINNINGS[kind]
  if (!beginning) return kind !== undefined
  const bytes = new Uint8Array(await file.slice(0, 12).arrayBuffer())
  return beginning.test(String.fromCharCode(...bytes))
}
