/*
 * Stores one import for each sample outcome, all for the same client and trainer and with dates
 * counted back from today. None of the outcomes counts as under way, so they don't keep the
 * trainer from starting a new import.
 */
import { attachmentsOf } from '../attachments/attachments'
import { addDays } from '../dates'
import { idFor } from '../ids'
import { clientId, trainerId } from '../seeds/person'
import { importSessions, type ImportRow } from './sessions'

/** The results of earlier imports. One of their programs was deleted later. */
const outcomes: Pick<ImportRow, 'status' | 'importedProgramId' | 'errorMessage'>[] = [
  { status: 'generated', importedProgramId: null, errorMessage: null },
  { status: 'failed', importedProgramId: null, errorMessage: null },
  { status: 'imported', importedProgramId: idFor('program', 'deleted'), errorMessage: null },
]

export function seedImports(today: string): void {
  const client = clientId('dmitry')
  const [attachment] = attachmentsOf(client)
  // The client's attachments must be stored before this runs; without one, no import is added.
  if (!attachment) return
  for (const [index, outcome] of outcomes.entries()) {
    // The three imports start 88, 87 and 86 days before today, so the last outcome is the newest.
    const startDate = addDays(today, index - 88)
    importSessions.put({
      id: idFor('import', index),
      trainerId: trainerId('marina'),
      clientId: client,
      attachmentId: attachment.id,
      startDate,
      durationWeeks: 4,
      programName: attachment.title,
      createdOnUtc: `${startDate}T16:40:00.000Z`,
      ...outcome,
    })
  }
}
