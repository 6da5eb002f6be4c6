import { listDraftKeys, toDraftPrefix } from '@/core/drafts'
import { inTurn } from '@/core/inTurn'
import { toPlainData } from '@/core/plainData'
import { deviceValues } from '@/core/webStorage'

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

const KIND = 'palvano:typed-client-drafts:v1:'

/** The device takes its time; by scope, in the order in which it was typed. */
const onTheWay = new Map<TypedChange, string>()
let lastWords: string | undefined

function forgetLastWords(): void {
  if (lastWords) deviceValues.remove(lastWords)
  lastWords = undefined
}

export async function storeTyped(scope: string, change: TypedChange): Promise<void> {
  const typed = toPlainData(change)
  onTheWay.set(typed, scope)
  try {
    await changeDraft(scope, typed.draftId, (draft) =>
      typed.entryId === undefined
        ? changeClientData(draft, typed.data)
        : changeExercise(draft, typed.entryId, typed.data),
    )
  } finally {
    onTheWay.delete(typed)
    if (onTheWay.size === 0) forgetLastWords() // the page was only put aside, and came back
  }
}

// A page that ends can't wait for that: what it writes down at once is stored at the next opening.
window.addEventListener('pagehide', () => {
  const [scope] = onTheWay.values()
  if (!scope) return
  lastWords = toDraftPrefix(KIND, scope) + Date.now()
  deviceValues.write(lastWords, JSON.stringify([...onTheWay.keys()]))
})

/** Before anybody sees the draft, or types on. */
export const recoverTyped = inTurn(async (scope: string): Promise<void> => {
  for (const key of listDraftKeys(KIND, scope).sort()) {
    const changes: TypedChange[] = JSON.parse(deviceValues.read(key) ?? '[]')
    deviceValues.remove(key)
    // Their transactions follow one another by themselves.
    // eslint-disable-next-line no-await-in-loop
    await Promise.allSettled(changes.map((change) => storeTyped(scope, change)))
  }
})
