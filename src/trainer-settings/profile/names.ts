/*
 * Edits the trainer's names in a form that begins with the loaded profile and saves through the
 * profile mutation. The page creates one instance and its descendants inject that same one. A
 * watcher on the stored names restarts the form when they change by something other than its own
 * save.
 */
import { inject, provide, watch, type InjectionKey } from 'vue'

import { useAuthStore } from '@/identity/authStore'
import { useConfigureTrainerProfile, useOwnProfile, writeNames } from '@/settings/queries'
import { toast } from '@/ui/toast'
import { useForm } from '@/ui/useForm'

const QUESTION = {
  title: 'Выйти без сохранения?',
  description: 'Новое имя ещё не сохранено.',
  confirmText: 'Выйти без сохранения',
  cancelText: 'Продолжить редактирование',
}

export function useNamesForm() {
  const auth = useAuthStore()
  const profile = useOwnProfile()
  const { mutateAsync: configure } = useConfigureTrainerProfile()
  const readStored = () => {
    const { firstName = '', lastName = '' } = profile.data.value ?? {}
    return { firstName, lastName }
  }
  let sent = ''

  const form = useForm({
    begin: readStored,
    findFaults: ({ firstName }) => (firstName.trim() ? {} : { firstName: 'Укажите имя' }),
    async save({ firstName, lastName }) {
      // Noted before the request, so that a refresh bringing these names isn't taken for a foreign
      // change, even if the answer gets lost.
      sent = writeNames({ firstName, lastName })
      await configure({ firstName, lastName })
      auth.updateUserName(firstName.trim(), lastName.trim())
      toast.success('Профиль обновлён')
    },
    question: QUESTION,
  })
  form.follow(() => profile.data.value)
  watch(
    () => writeNames(readStored()),
    (stored) => {
      // Restarting drops the draft, so names that this form sent, or that arrive during a save,
      // must not cause it.
      const isFromElsewhere = stored !== sent && !form.isSaving.value
      if (isFromElsewhere) form.restart()
    },
  )
  return { profile, form }
}

const NAMES: InjectionKey<ReturnType<typeof useNamesForm>> = Symbol('names')

/** Provided by the page, so that unsaved names survive opening another section. */
export const provideNames = (): void => provide(NAMES, useNamesForm())

export function useNames() {
  const names = inject(NAMES)
  if (!names) throw new Error('The settings page keeps the names')
  return names
}
