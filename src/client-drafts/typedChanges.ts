import { outliveThePage } from '@/core/lastWords'
import { toPlainData } from '@/core/plainData'

import { changeDraft } from './changeDraft'
import { changeClientData, changeExercise, type DraftClientData } from './draftChanges'
import type { EntryChanges } from './entryChanges'

/** Typed personal data or, with `entryId`, an exercise's content. */
export type TypedChange = { draftId: string } & (
  | { entryId?: undefined; data: Partial<DraftClientData> }
  | { entryId: string; data: EntryChanges }
)

/** Storing is asynchronous: text typed right before the page is closed is stored by the next page. */
const typed = outliveThePage(
  'palvano:typed-client-drafts:v2:',
  ({ scope, change }: { scope: string; change: TypedChange }) =>
    changeDraft(scope, change.draftId, (draft) =>
      change.entryId === undefined
        ? changeClientData(draft, change.data)
        : changeExercise(draft, change.entryId, change.data),
    ),
)

export const storeTyped = (scope: string, change: TypedChange): Promise<void> =>
  typed.run({ scope, change: toPlainData(change) })

/** Call this before reading or changing drafts. */
export const recoverTyped = typed.recover
