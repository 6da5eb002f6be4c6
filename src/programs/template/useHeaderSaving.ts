import { useQueryClient } from '@tanstack/vue-query'
import { ref } from 'vue'

import { getErrorMessage } from '@/core/errors'
import { showApiErrorToast } from '@/core/errorToast'
import { getIdentitySignal } from '@/core/identityChange'
import { useWrite } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import { toast } from '@/ui/toast'

import type { HeaderFields } from './header'
import { saveHeader } from './saveHeader'

const SAVED = 'Программа сохранена'
const NOT_SAVED = 'Не удалось сохранить программу'

const toToastId = (templateId: string): string => `unsaved-template-${templateId}`

/** Brings the header of a template to the service: by the button, by itself, and when the page is left. */
export function useHeaderSaving(header: HeaderFields) {
  const queryClient = useQueryClient()
  const { mutateAsync: write, isPending: isWriting } = useWrite(
    async (variables: { id: string; isNeeded?: () => boolean }) => {
      toast.dismiss(toToastId(variables.id)) // what it offers to send again is older
      await saveHeader(queryClient, { header, ...variables })
    },
    () => [queryKeys.programs.all()],
    null,
  )
  const isSaving = ref(false)

  async function saveSchedule(id: string): Promise<void> {
    try {
      await write({ id })
    } catch (error) {
      showApiErrorToast(error, 'Не удалось изменить расписание')
    }
  }

  async function save(id: string): Promise<void> {
    isSaving.value = true
    try {
      await write({ id })
      toast.success(SAVED)
    } catch (error) {
      showApiErrorToast(error, NOT_SAVED)
    } finally {
      isSaving.value = false
    }
  }

  /** The trainer is on their way and isn't held up: where they are by then, they can try again. */
  async function saveBehind(id: string, isNeeded?: () => boolean): Promise<boolean> {
    const owner = getIdentitySignal()
    try {
      await write({ id, isNeeded })
      return true
    } catch (error) {
      if (owner.aborted) return false
      const toastId = toToastId(id)
      toast.error(NOT_SAVED, {
        id: toastId,
        description: getErrorMessage(error),
        duration: Infinity,
        action: { label: 'Повторить', onClick: () => void saveAgain(id) },
      })
      owner.addEventListener('abort', () => toast.dismiss(toastId), { once: true })
      return false
    }
  }

  async function saveAgain(id: string): Promise<void> {
    if (await saveBehind(id)) toast.success(SAVED)
  }

  const isUnsaved = (): boolean => isWriting.value || header.isChanged()

  return {
    isSaving,
    isUnsaved,
    save,
    saveSchedule,
    async saveOnLeaving(id: string): Promise<void> {
      if (isUnsaved()) await saveBehind(id, header.isChanged)
    },
  }
}
