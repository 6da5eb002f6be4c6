/*
 * Picks, checks and uploads the videos of a check-in, within a limit on their number and size.
 * useDraftMedia holds the files and their uploads; add decides which of the picked files reach it,
 * and the others go to dropFile.
 */
import { computed, type Ref } from 'vue'

import { getIdentitySignal } from '@/core/identityChange'
import { MediaUploadCategory, type UploadInput } from '@/core/uploads'
import type { CaptureSource } from '@/media/devicePickers'
import { pickVideoFiles } from '@/media/pickers'
import { useDraftMedia } from '@/media/useDraftMedia'
import { dropFile } from '@/media/useMediaUpload'
import { toast } from '@/ui/toast'

const MOST_FILMS = 2
const MOST_BYTES = 100 * 1024 * 1024

interface FilmsOptions {
  /** Names of the uploaded files by storage key. */
  stored: Readonly<Ref<ReadonlyMap<string, string>>>
  keep: (storageKey: string, name: string | undefined) => void
  /** The key of the draft that stores the files. */
  draftPlace?: string
}

function isWelcome({ size }: UploadInput): boolean {
  // Both ends are exact: 104857600 bytes pass, one more is refused, and so is 0.
  if (size > 0 && size <= MOST_BYTES) return true
  toast.error(
    size > 0 ? 'Видео слишком большое. Максимум 100 МБ.' : 'Нельзя загрузить пустой файл.',
  )
  return false
}

/** The videos of a check-in. */
export function useFilms({ stored, keep, draftPlace }: FilmsOptions) {
  const { files, count, upload, ...films } = useDraftMedia({
    category: MediaUploadCategory.CheckinVideo,
    accept: ['video'],
    maxFiles: MOST_FILMS,
    stored: computed(
      () => new Map([...stored.value].map(([key, name]) => [key, { name, kind: 'video' }])),
    ),
    keep: (key, _, name) => keep(key, name),
    draftPlace,
  })

  async function add(source: CaptureSource): Promise<void> {
    // Taken before the picker opens, so that a change of identity in the meantime leaves no room
    // for the files.
    const identity = getIdentitySignal()
    const files = await pickVideoFiles(source)
    // Never negative, because slice(0, -1) would let through all files but the last.
    const room = identity.aborted ? 0 : Math.max(0, MOST_FILMS - count.value)
    // Cut to the room first, then checked: with one place left, an empty film followed by a good
    // one uploads nothing.
    const chosen = files.slice(0, room).filter(isWelcome)
    await Promise.all(files.map((file) => (chosen.includes(file) ? upload(file) : dropFile(file))))
  }

  return { ...films, films: files, count, canAdd: computed(() => count.value < MOST_FILMS), add }
}

export type Films = ReturnType<typeof useFilms>
