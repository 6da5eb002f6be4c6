import { outliveThePage } from '@/core/lastWords'
import { toPlainData } from '@/core/plainData'

import { changeDraft } from './changeDraft'
import {
  changeClientData,
  changeExercise,
  type DraftClientData,
  type IntroEntryContent,
} from './draftChanges'

/** What was typed of the person, or of one of the exercises. */
export type TypedChange = { draftId: string } & (
  | { entryId?: undefined; data: Partial<DraftClientData> }
  | { entryId: string; data: Partial<IntroEntryContent> }
)

/** The device takes its time; by scope, in the order in which it was typed. */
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

/** Before anybody sees the drafts, or types on. */
export const recoverTyped = typed.recover
