/*
 * Holds the state of a feedback form and sends it. `submit` lets one sending run at a time and
 * turns any error into a toast, while `send` checks the file, uploads it and then creates the
 * letter with its key. The fields are emptied only after that, so a failure at any step leaves
 * them filled.
 */
import { computed, onScopeDispose, ref, shallowRef } from 'vue'

import { showApiErrorToast } from '@/core/errorToast'
import { registerUnsafeWork } from '@/core/unsafeWork'
import { assertRequestIdentity, captureRequestIdentity } from '@/identity/requestIdentity'
import { findImageFault, uploadImage } from '@/media/images'
import { useCameraCapture } from '@/media/useCameraCapture'
import { toast } from '@/ui/toast'

import { feedbackApi } from './api'

const FAULTS = {
  wrongType: 'Поддерживаются только JPEG, PNG и WebP.',
  empty: 'Нельзя загрузить пустой файл.',
  tooLarge: 'Файл слишком большой. Максимум 5 МБ.',
}

/** A letter stays as it was written until it has been sent. */
export function useFeedbackForm() {
  const open = ref(false)
  const subject = ref('')
  const message = ref('')
  // Shallow, so that the file is stored as it is and not wrapped in a reactive proxy.
  const screenshot = shallowRef<File | null>(null)
  const submitting = ref(false)
  const { capture } = useCameraCapture()

  const canSubmit = computed(() => message.value.trim() !== '' && !submitting.value)
  // Not trimmed, unlike in `canSubmit`: mere spaces can't be sent but still count as something
  // written.
  const hasLetter = () => Boolean(subject.value || message.value || screenshot.value)
  onScopeDispose(registerUnsafeWork(() => submitting.value || hasLetter()))
  // Aborts an upload that is still running when the form's scope ends.
  const leaving = new AbortController()
  onScopeDispose(() => leaving.abort())

  async function chooseScreenshot(): Promise<void> {
    try {
      const file = await capture({ source: 'prompt', quality: 90 })
      // Choosing nothing keeps the screenshot chosen before.
      if (file) screenshot.value = file
    } catch (error) {
      showApiErrorToast(error, 'Не удалось выбрать файл')
    }
  }

  async function send(): Promise<void> {
    // Taken before the first `await`, so that it is the identity that pressed the button.
    const identity = captureRequestIdentity()
    const file = screenshot.value
    const fault = file && (await findImageFault(file, FAULTS))
    if (fault) {
      toast.error(fault)
      return
    }
    const { getUploadGrant: requestGrant } = feedbackApi
    const screenshotKey =
      file && (await uploadImage(file, { identity, requestGrant, signal: leaving.signal }))
    // The check and the upload take time, in which somebody else may have signed in; the letter
    // must not go out under their name.
    assertRequestIdentity(identity)
    await feedbackApi.create({
      subject: subject.value.trim() || null,
      message: message.value.trim(),
      screenshotKey,
    })
    toast.success('Спасибо за обратную связь!')
    open.value = false
    subject.value = ''
    message.value = ''
    screenshot.value = null
  }

  async function submit(): Promise<void> {
    if (!canSubmit.value) return
    submitting.value = true
    try {
      await send()
    } catch {
      toast.error('Не удалось отправить. Попробуйте позже.')
    } finally {
      submitting.value = false
    }
  }

  return { open, subject, message, screenshot, submitting, canSubmit, chooseScreenshot, submit }
}
