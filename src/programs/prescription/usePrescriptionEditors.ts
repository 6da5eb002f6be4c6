import { shallowReactive } from 'vue'

import type { ProgramDayEntry } from '@/domain/program'

import { checkEditing, saveEditing } from './openPrescriptions'
import { usePrescriptionEditor, type PrescriptionEditor } from './usePrescriptionEditor'

/**
 * One prescription is edited at a time. Earlier ones keep their fields while they are being saved, or if
 * the service has refused them.
 */
export function usePrescriptionEditors() {
  const editors = shallowReactive(new Map<string, PrescriptionEditor>())

  function findEditor(id: string): PrescriptionEditor | undefined {
    const editor = editors.get(id)
    return editor?.editingEntryId.value ? editor : undefined
  }

  function startEditing(entry: ProgramDayEntry, id = entry.id): void {
    if (findEditor(id) || !checkEditing()) return
    void saveEditing()
    const editor = usePrescriptionEditor()
    editor.startEditing(entry)
    editors.set(id, editor)
  }

  return { findEditor, startEditing }
}
