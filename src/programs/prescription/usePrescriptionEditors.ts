import { shallowReactive } from 'vue'

import type { ProgramDayEntry } from '@/domain/program'

import { checkEditing, finishEditing } from './openPrescriptions'
import { usePrescriptionEditor, type PrescriptionEditor } from './usePrescriptionEditor'

/**
 * One prescription is edited at a time. Those before it are on their way to the service, or were
 * refused there, and have their fields until they are stored.
 */
export function usePrescriptionEditors() {
  const editors = shallowReactive(new Map<string, PrescriptionEditor>())

  function findEditor(id: string): PrescriptionEditor | undefined {
    const editor = editors.get(id)
    return editor?.editingEntryId.value ? editor : undefined
  }

  function startEditing(entry: ProgramDayEntry, id = entry.id): void {
    if (findEditor(id) || !checkEditing()) return
    void finishEditing()
    const editor = usePrescriptionEditor()
    editor.startEditing(entry)
    editors.set(id, editor)
  }

  return { findEditor, startEditing }
}
