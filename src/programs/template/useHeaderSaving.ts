/*
 * Funnels three ways of saving into one write, which withdraws an earlier offer to retry and then
 * calls saveHeader. The ways differ in what follows a failure: save shows a toast, saveSchedule
 * also puts the schedule mode back, and saveBehind keeps the fields for a later offer. They share
 * the header and the write's pending state, so work begun by one counts as unsaved for the others.
 */
import { useQueryClient } from '@tanstack/vue-query'
import { ref } from 'vue'

import { showApiErrorToast } from '@/core/errorToast'
import { isRequestIdentityChangedError } from '@/core/identityChange'
import { useWrite } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { ProgramTemplate } from '@/domain/program'
import { isFrequencySchedule } from '@/domain/schedule'
import { toast } from '@/ui/toast'

import { useDaySchedules } from '../daySchedules'
import { templatePlans } from '../plans'
import type { HeaderFields } from './header'
import { saveHeader } from './saveHeader'
import { offerToSaveAgain, withdrawOffer } from './unsavedHeaders'

/** Saves a template's header: by the button, automatically, and when the page is left. */
export function useHeaderSaving(header: HeaderFields) {
  const queryClient = useQueryClient()
  const daySchedules = useDaySchedules(templatePlans)
  const { mutateAsync: write, isPending: isWriting } = useWrite({
    write: async (variables: { id: string; isNeeded?: () => boolean }) => {
      withdrawOffer(variables.id)
      await saveHeader(queryClient, { header, recall: daySchedules.recall, ...variables })
    },
    ifLost: 'looksItself',
    listStale: () => [queryKeys.programs.all()],
    failure: null,
  })
  const isSaving = ref(false)
  // A running write counts as unsaved even if the header reports no change, because its outcome is
  // still open.
  const isUnsaved = (): boolean => isWriting.value || header.isChanged()

  async function save(id: string): Promise<void> {
    isSaving.value = true
    try {
      await write({ id })
      toast.success('Программа сохранена')
    } catch (error) {
      showApiErrorToast(error, 'Не удалось сохранить программу')
    } finally {
      isSaving.value = false
    }
  }

  /** `template` is the state before the change. */
  async function saveSchedule(template: ProgramTemplate): Promise<void> {
    // Must come before the write: saveHeader receives daySchedules.recall, which can then draw on
    // the state before the change.
    daySchedules.remember(template)
    const { id } = template
    try {
      await write({ id })
      // A function and not a value, so that restoreTimes can ask again and sees a mode chosen in
      // the meantime.
      const isByFrequency = (): boolean => isFrequencySchedule(header.read())
      if (isByFrequency()) await daySchedules.restoreTimes(template, isByFrequency)
    } catch (error) {
      // Names only the schedule mode, so other edits in the header are not part of the rollback.
      header.restore('scheduleModeId')
      showApiErrorToast(error, 'Не удалось изменить расписание')
    }
  }

  async function saveBehind(id: string, isNeeded?: () => boolean): Promise<boolean> {
    try {
      await write({ id, isNeeded })
      return true
    } catch (error) {
      // The retry passes no isNeeded, so it doesn't depend on the header's change check. If it
      // fails too, it makes a new offer with a new error.
      const saveAgain = async () => (await saveBehind(id)) && toast.success('Программа сохранена')
      if (!isRequestIdentityChangedError(error))
        offerToSaveAgain(id, header.read(), error, saveAgain)
      return false
    }
  }

  return {
    isSaving,
    isUnsaved,
    save,
    saveSchedule,
    /** Never rejects: after a failure, a toast on the next page offers to try again. */
    async saveOnLeaving(id: string): Promise<void> {
      if (!isUnsaved()) return
      isSaving.value = true
      // saveBehind turns a failed write into false, so the flag below is reset in that case too.
      await saveBehind(id, header.isChanged)
      isSaving.value = false
    },
  }
}
