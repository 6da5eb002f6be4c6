import { useEventListener } from '@vueuse/core'
import { computed, onScopeDispose, ref } from 'vue'

import { createKeeper } from '@/core/drafts'
import { registerUnsafeWork } from '@/core/unsafeWork'

import { useFeedbackMedia } from './useFeedbackMedia'

export const MAX_FILES = 5

/** An answer that is being written. */
function createDraft(clientId: string | undefined) {
  const text = ref('')
  /** What it began with. */
  const former = ref('')
  const isChanging = ref(false)
  const media = useFeedbackMedia(() => clientId, MAX_FILES)

  const hasWork = (): boolean =>
    text.value.trim() !== former.value.trim() ||
    media.entries.value.length > 0 ||
    media.hasLooseVoice.value
  onScopeDispose(registerUnsafeWork(hasWork))
  useEventListener('beforeunload', (event) => {
    if (hasWork()) event.preventDefault()
  })

  function clear(): void {
    text.value = former.value = ''
    isChanging.value = false
    media.clear()
  }

  return {
    text,
    isChanging,
    media,
    hasWork,
    canSend: computed(
      () => text.value.trim() !== '' && !media.isUploading.value && !media.hasLooseVoice.value,
    ),
    /** As it is sent. */
    read() {
      const { value: keys } = media.keys
      return { text: text.value.trim(), mediaUrls: keys.length > 0 ? keys : undefined }
    },
    change(given: string): void {
      text.value = former.value = given
      isChanging.value = true
    },
    clear,
    /** Whatever was typed while it was on its way is a change of it. */
    settle(sent: string): void {
      const typed = text.value
      clear()
      if (typed.trim() === sent) return
      text.value = typed
      former.value = sent
      isChanging.value = true
    },
  }
}

export type FeedbackDraft = ReturnType<typeof createDraft>

const useKept = createKeeper<FeedbackDraft>(
  'feedback drafts',
  (draft) => draft.hasWork() || draft.isChanging.value,
)

/** Of a result or a check-in. Texts and files stay while the trainer looks at another date, or closes the panel. */
export const useFeedbackDraft = (subjectId: string, clientId: string | undefined): FeedbackDraft =>
  useKept(subjectId, () => createDraft(clientId))
