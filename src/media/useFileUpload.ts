/*
 * Uploads single files by category, each with its own types, size limit and source of grants.
 * `uploadFile` cancels the running upload, checks the file against its rule and hands it to
 * `storeFile`. `current` holds the controller of the newest upload; `isUploading` derives from it,
 * and older uploads compare themselves with it before they touch shared state. An upload ends
 * early through `cancelUpload`, the end of the scope or the end of the identity's session.
 */
import { computed, onScopeDispose, ref, shallowRef, toValue, type MaybeRefOrGetter } from 'vue'

import { ExplainedError } from '@/core/errors'
import { getIdentitySignal } from '@/core/identityChange'
import { runAsUnsafeWork } from '@/core/unsafeWork'
import {
  ALLOWED_MEDIA_TYPES,
  createUploadCancelledError,
  mediaApi,
  mimeBaseType,
  requestTrainerGrant,
  type TrainerGrantRequest,
  type UploadGrant,
  type UploadGrantRequest,
} from '@/core/uploads'

import { storeFile } from './storeFile'

const MEBIBYTE = 1024 * 1024

interface UploadRule {
  types: readonly string[]
  megabytes: number
  wrongType: string
  requestGrant: (file: UploadGrantRequest, targetClientId?: string) => Promise<UploadGrant>
}

const PICTURE = {
  types: ALLOWED_MEDIA_TYPES.image,
  megabytes: 5,
  wrongType: 'Неподдерживаемый формат файла. Только JPEG, PNG и WebP.',
}

/**
 * An empty or missing client id is left out of the request instead of being sent as an empty
 * value.
 */
const ofClient =
  (category: 'progress-photo' | 'checkin-photo'): UploadRule['requestGrant'] =>
  (file, targetClientId) =>
    mediaApi.getUploadUrl({ ...file, category, ...(targetClientId && { targetClientId }) })

/**
 * Takes no client, so a `targetClientId` given to `useFileUpload` has no effect on these
 * categories.
 */
const ofTrainer =
  (category: TrainerGrantRequest['category']): UploadRule['requestGrant'] =>
  (file) =>
    requestTrainerGrant({ ...file, category })

/**
 * `satisfies` checks the rules but keeps their names, from which `FileUploadCategory` is derived.
 */
const RULES = {
  avatar: { ...PICTURE, requestGrant: ofTrainer('avatar') },
  'checkin-photo': { ...PICTURE, requestGrant: ofClient('checkin-photo') },
  logo: { ...PICTURE, megabytes: 2, requestGrant: ofTrainer('logo') },
  'photo-guide-image': { ...PICTURE, requestGrant: ofTrainer('photo-guide-image') },
  'photo-guide-video': {
    types: ['video/mp4'],
    megabytes: 50,
    wrongType: 'Неподдерживаемый формат файла. Только видео MP4.',
    requestGrant: ofTrainer('photo-guide-video'),
  },
  'progress-photo': { ...PICTURE, requestGrant: ofClient('progress-photo') },
} satisfies Record<string, UploadRule>

export type FileUploadCategory = keyof typeof RULES

/**
 * Throws errors with texts for the user. The limit itself is allowed: with `megabytes` 2, a file
 * of 2,097,152 bytes passes and one of 2,097,153 doesn't.
 */
function refuse(file: File, { types, megabytes, wrongType }: UploadRule): void {
  if (!types.includes(mimeBaseType(file.type))) throw new ExplainedError(wrongType)
  if (file.size <= 0) throw new ExplainedError('Нельзя загрузить пустой файл')
  if (file.size > megabytes * MEBIBYTE) {
    throw new ExplainedError(`Файл слишком большой. Максимум ${megabytes} МБ.`)
  }
}

/** Uploads one file at a time; a new one cancels and replaces a running upload. */
export function useFileUpload({
  targetClientId,
}: {
  /** The client to whom the file will belong. */
  targetClientId?: MaybeRefOrGetter<string | null | undefined>
} = {}) {
  const current = shallowRef<AbortController>()
  // Stays at its last value when an upload ends; only `cancelUpload` sets it back, which each new
  // upload calls first.
  const progress = ref(0)

  function cancelUpload(): void {
    current.value?.abort(createUploadCancelledError())
    current.value = undefined
    progress.value = 0
  }
  onScopeDispose(cancelUpload)

  /**
   * `identity` is aborted at the end of the session in which the file was chosen; that cancels the upload.
   */
  async function uploadFile(
    file: File,
    category: FileUploadCategory,
    identity = getIdentitySignal(),
  ): Promise<{ key: string }> {
    cancelUpload()
    const controller = new AbortController()
    current.value = controller
    // Aborts with the reason of whichever signal comes first.
    const signal = AbortSignal.any([controller.signal, identity])
    const rule: UploadRule = RULES[category]
    try {
      // If the session has already ended, this throws before the file is checked or a grant
      // requested.
      signal.throwIfAborted()
      refuse(file, rule)
      const key = await runAsUnsafeWork(() =>
        storeFile(file, {
          requestGrant: (request) =>
            rule.requestGrant(request, toValue(targetClientId) ?? undefined),
          signal,
          onProgress(percent) {
            // A replaced upload may still report progress, which must not overwrite that of its
            // successor.
            if (current.value === controller) progress.value = percent
          },
        }),
      )
      return { key }
    } finally {
      // A replaced upload gets here after its successor has set `current`. Clearing it then would
      // show no upload as running and leave `cancelUpload` nothing to abort.
      if (current.value === controller) current.value = undefined
    }
  }

  return {
    uploadFile,
    cancelUpload,
    isUploading: computed(() => current.value !== undefined),
    progress,
  }
}
