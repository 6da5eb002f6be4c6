/*
 * Joins the header's fields, their saving and the creation, copying and deletion of a template
 * into one object for a page. Saving branches on the id: without one, the fields and the proposed
 * days are sent and onCreated receives the new id; with one, waiting edits are finished before the
 * header is written. Leaving the page and signing out share one save, which the deletion switches
 * off through isGone.
 */
import { computed, onScopeDispose, ref } from 'vue'
import { useRouter } from 'vue-router'

import { guardAtSignOut } from '@/core/inputAtRisk'
import { registerUnsafeWork } from '@/core/unsafeWork'
import type { ScheduleMode } from '@/domain/schedule'
import { announce } from '@/ui/announce'
import { useConfirmDialog } from '@/ui/confirm'
import { onPageLeave } from '@/ui/onPageLeave'
import { toast } from '@/ui/toast'
import { useIsHere } from '@/ui/useIsHere'

import { useCreateTemplate, useDeleteTemplate, useDuplicateTemplate } from '../mutations'
import { dropEditing, useFinishing } from '../prescription/openPrescriptions'
import { useProgramTemplate } from '../queries'
import { defaultTemplateDays } from './defaultDays'
import { useTemplateHeader } from './header'
import { useHeaderSaving } from './useHeaderSaving'
import { countProposedWeek, countWeek } from './weeklyFigures'

/** Edits a template. Without an id, saving creates it. */
export function useTemplateEditor(getId: () => string, onCreated: (id: string) => void) {
  const router = useRouter()
  const { confirm } = useConfirmDialog()
  const query = useProgramTemplate(getId)
  const template = query.data
  // Read once at setup, so it stays true after the creation has supplied an id.
  const wasNew = !getId()
  /** Also true for a template that was just created and not read yet. */
  const isOpen = computed(() => Boolean(template.value) || (wasNew && template.value === undefined))
  const header = useTemplateHeader(template)
  const { fields } = header
  const saving = useHeaderSaving(header)
  const creation = useCreateTemplate()
  const duplication = useDuplicateTemplate()
  const deletion = useDeleteTemplate()
  const refusedSaves = ref(0)
  // Saving and copying each have their own waiting state, so that one doesn't show the other as
  // busy.
  const { isFinishing: isSaveWaiting, finishOnce: finishBeforeSave } = useFinishing()
  const { isFinishing: isCopyWaiting, finishOnce: finishBeforeCopy } = useFinishing()
  const isHere = useIsHere()
  let isGone = false

  // Recomputed whenever the split or the schedule mode changes, and sent as the days of a new
  // template.
  const proposedDays = computed(() => defaultTemplateDays(fields.splitId, fields.scheduleModeId))

  async function create(): Promise<void> {
    // A copy, because the fields can be edited while the request runs.
    const sent = { ...fields }
    const id = await creation
      .mutateAsync({ ...sent, days: proposedDays.value })
      .catch(() => undefined) // its error is shown already
    if (!id) return
    // Hands over the values that were sent and not the present fields, so later edits aren't
    // passed off as saved. It comes before onCreated, which may lead to the header being used with
    // an id.
    header.learn(sent)
    toast.success('Программа создана')
    onCreated(id)
  }

  async function saveOnLeaving(): Promise<void> {
    // Nothing is saved without an id, for a template that isn't open, or after its deletion.
    if (getId() && isOpen.value && !isGone) await saving.saveOnLeaving(getId())
  }
  // Resolves to true after a failed save as well, because that failure is turned into an offer to
  // retry.
  onPageLeave(async () => {
    await saveOnLeaving()
    return true
  })
  guardAtSignOut({
    store: saveOnLeaving,
    isAtRisk: () => isOpen.value && !isGone && saving.isUnsaved(),
  })
  // Without an id the work counts as unsafe even before the first edit, unlike the check at
  // sign-out, which asks about changes. The registration's return value runs when the scope ends.
  onScopeDispose(registerUnsafeWork(() => !getId() || (isOpen.value && saving.isUnsaved())))

  return {
    query,
    template,
    isOpen,
    fields,
    proposedDays,
    week: computed(() =>
      template.value
        ? countWeek(template.value, fields.scheduleModeId)
        : countProposedWeek(proposedDays.value),
    ),
    isSaving: computed(
      () => isSaveWaiting.value || saving.isSaving.value || creation.isPending.value,
    ),
    isDuplicating: computed(() => isCopyWaiting.value || duplication.isPending.value),
    /** True from the confirmation on, also after the deletion. */
    isDeleting: computed(() => deletion.isPending.value || deletion.isSuccess.value),

    /** Counts saves that failed because of the name, which focus its field. */
    refusedSaves,
    nameFault: computed(() =>
      refusedSaves.value > 0 && header.isNameless() ? 'Укажите название программы' : undefined,
    ),
    // The name is checked before any request. A nameless save only raises the counter, and the
    // next save with a name resets it to 0, which also clears the fault.
    async save(): Promise<void> {
      if (header.isNameless()) {
        refusedSaves.value += 1
        return
      }
      refusedSaves.value = 0
      if (!getId()) await create()
      else if (await finishBeforeSave()) await saving.save(getId())
    },
    // The field must change first, because the save reads the mode from the header, while the
    // template passed along still holds the former one. For a new template only the field changes,
    // and the proposed days follow it.
    chooseSchedule(mode: ScheduleMode): void {
      fields.scheduleModeId = mode
      if (template.value) void saving.saveSchedule(template.value)
    },
    // The copy is named after the header as it stands, so "Сила" gives "Сила (копия)". The editor
    // opens the copy only if the person is still here when the answer arrives.
    async duplicate(): Promise<void> {
      if (!(await finishBeforeCopy())) return
      const programId = await duplication
        .mutateAsync({ id: getId(), name: `${header.read().name} (копия)` })
        .catch(() => undefined)
      if (programId && isHere()) {
        await router.push({ name: 'program-editor', params: { programId } })
      }
    },
    async remove(): Promise<void> {
      const isWanted = await confirm({
        title: 'Удалить программу?',
        description: `Программа "${header.read().name}" будет удалена. Это действие нельзя отменить.`,
        confirmText: 'Удалить',
        variant: 'destructive',
      })
      if (!isWanted) return
      const isDeleted = await announce(deletion.mutateAsync(getId()))
      if (!isDeleted || !isHere()) return
      // Must be set before the navigation below; otherwise the page-leave hook could try to save
      // the header of the deleted template.
      isGone = true
      dropEditing()
      await router.push({ name: 'programs' })
    },
  }
}

export type TemplateEditor = ReturnType<typeof useTemplateEditor>
