/*
 * Moves imports through their states by polling the stored rows, and creates the programme at the
 * end. Ticks take an import from pending to generating and then to imported or failed, and each
 * change checks the status again inside a store transaction. The state lives in the rows and the
 * age comes from `createdOnUtc`, so nothing has to be remembered between ticks.
 */
import { randomUUID } from 'node:crypto'

import type { AttachmentContent } from '@/domain/attachment'

import { attachments } from '../attachments/attachments'
import { clients } from '../people'
import { assignTemplate } from '../programs/assignments'
import { programs } from '../programs/programs'
import { readSpreadsheet } from '../spreadsheets/contents'
import type { Store } from '../store'
import { ExerciseNames } from './library'
import { planWeek } from './plan'
import { recogniseProgram } from './recognition/program'
import { importSessions, isUnderWay, type ImportRow } from './sessions'

/** Milliseconds since the start. The import is slowed down, so that its states are visible. */
const BEGINS_AFTER = 600
const ENDS_AFTER = 1500

const GONE = 'Таблицу или клиента удалили, пока шёл импорт.'

function createProgram(session: ImportRow, content: AttachmentContent): Partial<ImportRow> {
  const { trainerId, clientId, programName, startDate, durationWeeks } = session
  const names = new ExerciseNames(trainerId)
  // Looks names up with `find`, not `take`, so a table that can't be read adds no exercises to the
  // library. They are created in `planWeek`, after the check for a problem.
  const { days, problem } = recogniseProgram(content, (name) => names.find(name) !== undefined)
  if (problem !== undefined) return { status: 'failed', errorMessage: problem }
  const program = assignTemplate(
    { ...planWeek(days, names), trainerId, name: programName ?? '' },
    {
      createId: randomUUID,
      createdOnUtc: new Date().toISOString(),
      clientId,
      startDate,
      weeks: durationWeeks,
    },
  )
  return { status: 'imported', importedProgramId: programs.put(program).id }
}

/** Carries out started imports in the background, also after a restart. */
export function workOnImports(store: Store): void {
  /** Updates the import, unless its status has changed or it was deleted meanwhile. */
  const advance = (
    id: string,
    from: ImportRow['status'],
    work: (row: ImportRow) => Partial<ImportRow>,
  ) =>
    store.transaction(async () => {
      const session = importSessions.get(id)
      // The timer doesn't wait for `goOn`, so several ticks may work on one import. No await
      // separates this check from the update: the first tick changes the status, and the others
      // then do nothing.
      if (session?.status === from) importSessions.update(id, work(session))
      return true
    })

  async function goOn({ id, status, createdOnUtc, attachmentId, ...session }: ImportRow) {
    const age = Date.now() - Date.parse(createdOnUtc)
    if (status === 'pending' && age >= BEGINS_AFTER) {
      await advance(id, status, () => ({ status: 'generating' }))
    }
    // `status` is still the value from the start of the tick, so an import that has just left
    // pending waits for a later one, however old it is.
    if (status !== 'generating' || age < ENDS_AFTER) return
    const attachment = attachments.get(attachmentId)
    // A deleted client gives undefined, which fails the comparison just as another trainer's
    // client does.
    const isThere = clients.get(session.clientId)?.trainerId === session.trainerId
    if (!attachment || !isThere) {
      return advance(id, status, () => ({ status: 'failed', errorMessage: GONE }))
    }
    const content = await readSpreadsheet(attachment.storageKey)
    await advance(id, status, (row) => createProgram(row, content))
  }

  const tell = (error: unknown): void => console.error('Program import', error)
  const timer = setInterval(() => {
    for (const session of importSessions.filter(isUnderWay)) {
      goOn(session)
        .catch((error: unknown) => {
          tell(error)
          // If the row is still pending, this changes nothing and a later tick tries again.
          return advance(session.id, 'generating', () => ({ status: 'failed' }))
        })
        .catch(tell) // with a full disk, the failure can't be stored either
    }
  }, 200)
  // The timer alone doesn't keep the process running.
  timer.unref()
}
