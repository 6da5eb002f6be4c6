import { useQueryClient } from '@tanstack/vue-query'
import { computed, onScopeDispose, ref, watch } from 'vue'

import { createKeeper } from '@/core/drafts'
import { guardInput } from '@/core/inputAtRisk'
import { isNative } from '@/core/platform'
import { invalidate } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import { registerUnsafeWork } from '@/core/unsafeWork'
import { storeFile } from '@/media/storeFile'
import { toast } from '@/ui/toast'

import { myCheckinsApi } from '../api'
import { usePosePhotos } from '../fields/usePosePhotos'
import { useSubmitMyCheckin } from '../queries'
import { useCheckinDraft } from './useCheckinDraft'
import { useFilms } from './useFilms'

const { requestCheckinUploadGrant: requestGrant } = myCheckinsApi

function createEntry(checkinId: string) {
  const queryClient = useQueryClient()
  const draft = useCheckinDraft(checkinId, () =>
    // Another tab has cleared the draft, perhaps because it has sent the check-in.
    invalidate(queryClient, [queryKeys.my.checkinDetail(checkinId)]),
  )
  const photos = usePosePhotos({
    stored: draft.photos,
    keep: draft.keepPhoto,
    upload: (photo, signal) => storeFile(photo, { requestGrant, signal }),
    failure: 'Ошибка загрузки фото',
    draftPlace: draft.place,
  })
  const films = useFilms({ stored: draft.videos, keep: draft.keepVideo, draftPlace: draft.place })

  /** Each tab has a current step of its own; the last one opened is stored. */
  const step = ref(draft.getStep())
  watch(step, draft.keepStep)

  const { mutateAsync: submit } = useSubmitMyCheckin()
  const isSending = ref(false)
  const isSent = ref(false)

  const hasLooseFiles = computed(() => photos.hasLoose.value || films.hasLoose.value)
  const isNeeded = (): boolean => isSending.value || hasLooseFiles.value || !draft.isKept.value
  onScopeDispose(registerUnsafeWork(isNeeded))
  // Warn before the page is closed; not because of uploads in native shells, which continue them.
  guardInput(() => (isNative() ? !draft.isKept.value : isNeeded()))

  /** Discards the entered values and files. */
  function giveUp(): void {
    photos.clear()
    films.clear()
    draft.clear()
  }

  return {
    draft,
    photos,
    films,
    step,
    isSending,
    isSent,
    isNeeded,
    hasLooseFiles,
    isEmpty: computed(() => !draft.hasContent.value && !hasLooseFiles.value),
    giveUp,
    async send(): Promise<void> {
      if (isSending.value) return
      isSending.value = true
      try {
        if (!(await photos.sendLoose()) || !(await films.sendLoose())) return
        await submit({ id: checkinId, data: draft.submission.value })
        isSent.value = true
        draft.clear()
        toast.success('Чек-ин отправлен!')
      } catch {
        // The write has shown the error; the entered values are kept.
      } finally {
        isSending.value = false
      }
    },
  }
}

export type CheckinEntry = ReturnType<typeof createEntry>

const useKept = createKeeper<CheckinEntry>('check-in entries', (entry) => entry.isNeeded())

/** The state of a check-in being filled in. Kept after the page is left while files aren't uploaded yet. */
export const useCheckinEntry = (checkinId: string): CheckinEntry =>
  useKept(checkinId, () => createEntry(checkinId))
