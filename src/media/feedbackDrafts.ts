import { computed, onScopeDispose, ref } from 'vue'

import { createKeeper } from '@/core/drafts'
import { guardInput } from '@/core/inputAtRisk'
import { registerUnsafeWork } from '@/core/unsafeWork'
import { findLengthFault } from '@/domain/textLimits'
import { usePersonalDraft } from '@/identity/personalDraft'

import { useFeedbackMedia } from './useFeedbackMedia'

export const MAX_FILES = 5
const LONGEST_TEXT = 4000

const LACKS_FILES =
  'Фидбек ещё не отправлен: не все файлы загружены. Отправьте ещё раз или уберите их.'

/** The feedback in the form in which it is sent. */
interface Feedback {
  text: string
  mediaUrls?: string[]
}

/** The draft of a feedback. */
function createDraft(subjectId: string, clientId: string | undefined) {
  const kept = usePersonalDraft('palvano:feedback-draft:v1:', subjectId)
  const media = useFeedbackMedia(() => clientId, MAX_FILES, kept)
  /** The saved text when an existing feedback is edited. */
  const former = ref('')
  const isChanging = ref(false)
  const isSending = ref(false)
  const text = computed({
    get: () => String(kept.parts.get('text') ?? former.value),
    set: (typed) => kept.set('text', typed === former.value ? undefined : typed),
  })

  const hasWork = (): boolean =>
    text.value.trim() !== former.value.trim() ||
    media.files.value.length > 0 ||
    media.hasLooseVoice.value
  onScopeDispose(registerUnsafeWork(hasWork))
  /** Whether closing the page would lose anything; other parts are stored on the device. */
  const isAtRisk = (): boolean =>
    isSending.value || media.hasLoose.value || media.hasLooseVoice.value || !kept.isKept.value
  guardInput(isAtRisk)

  /** Why the feedback can't be sent, or null. */
  const obstacle = computed(() => {
    if (media.hasLooseVoice.value) return 'Голосовая запись ещё не прикреплена к фидбеку.'
    if (media.hasRefused.value) return 'Уберите файлы, которые нельзя отправить.'
    if (text.value.trim() === '') return 'Чтобы отправить фидбек, напишите текст.'
    return findLengthFault(text.value, LONGEST_TEXT) ?? null
  })
  const isLacking = computed(() => media.hasLoose.value && !media.isUploading.value)
  const canSend = computed(() => obstacle.value === null && !media.isUploading.value)

  function change(given: string): void {
    if (!hasWork()) kept.set('text', undefined)
    former.value = given
    isChanging.value = true
  }

  function clear(): void {
    media.clear()
    kept.clear()
    former.value = ''
    isChanging.value = false
  }

  /** After sending, keeps text and files added meanwhile as a change of the sent feedback. */
  function settle({ text: sent, mediaUrls = [] }: Feedback): void {
    for (const file of media.files.value) if (mediaUrls.includes(file.id)) file.remove()
    kept.set('text', text.value.trim() === sent ? undefined : text.value)
    former.value = sent
    if (hasWork()) isChanging.value = true
    else clear()
  }

  return {
    text,
    isChanging,
    isSending,
    media,
    hasWork,
    canSend,
    /** A hint about missing text or files. */
    note: computed(() => obstacle.value ?? (isLacking.value ? LACKS_FILES : null)),
    change,
    clear,
    /**
     * Clears the draft if it equals the saved feedback, e.g. sent by an earlier page whose answer was lost.
     */
    forgetGiven(given: string): void {
      const isGiven = String(kept.parts.get('text') ?? '').trim() === given.trim()
      if (isGiven && !isSending.value && !isChanging.value) clear()
    },
    /** Uploads failed files again first; without all files nothing is sent. */
    async send(write: (feedback: Feedback) => Promise<unknown>): Promise<void> {
      if (isSending.value || !canSend.value) return
      const typed = text.value.trim()
      isSending.value = true
      try {
        if (!(await media.sendLoose())) return
        const { value: keys } = media.keys
        const feedback = { text: typed, mediaUrls: keys.length > 0 ? keys : undefined }
        await write(feedback)
        settle(feedback)
      } catch {
        // The write has shown the error; the draft is kept.
      } finally {
        isSending.value = false
      }
    },
  }
}

export type FeedbackDraft = ReturnType<typeof createDraft>

const useKept = createKeeper<FeedbackDraft>(
  'feedback drafts',
  (draft) => draft.hasWork() || draft.isChanging.value,
)

/**
 * The trainer's feedback draft on a workout result or check-in. It is kept until sent, also after its panel
 * or page is closed.
 */
export const useFeedbackDraft = (subjectId: string, clientId: string | undefined): FeedbackDraft =>
  useKept(subjectId, () => createDraft(subjectId, clientId))
