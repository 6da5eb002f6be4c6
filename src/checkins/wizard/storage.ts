import { isAbandoned, listDraftKeys, toDraftPrefix, type DraftStore } from '@/core/drafts'
import { parseRecord } from '@/core/isRecord'
import { deviceValues } from '@/core/webStorage'

const KIND = 'palvano:checkin-draft:v1:'

/** A number or text as it was entered, or the storage key or name of an uploaded file. */
export type DraftPart = string | number

const isPart = (value: unknown): value is DraftPart =>
  typeof value === 'string' || typeof value === 'number'

export const toDraftKey = (scope: string, checkinId: string): string =>
  toDraftPrefix(KIND, scope) + checkinId

export const removeDraft = (key: string): void => deviceValues.remove(key)

export const checkinDrafts: DraftStore<DraftPart> = {
  read: (key) =>
    Object.entries(parseRecord(deviceValues.read(key))?.parts ?? {}).flatMap(([name, part]) =>
      isPart(part) ? [[name, part] as [string, DraftPart]] : [],
    ),
  write(key, changes) {
    const parts = new Map(checkinDrafts.read(key))
    for (const [name, part] of changes) {
      parts.delete(name) // what is entered anew comes last, such as a photo that takes another's place
      if (part !== undefined) parts.set(name, part)
    }
    if (parts.size > 0) {
      const draft = { savedAt: new Date().toISOString(), parts: Object.fromEntries(parts) }
      return deviceValues.write(key, JSON.stringify(draft))
    }
    removeDraft(key)
    return true
  },
}

export function sweepDrafts(scope: string): void {
  for (const key of listDraftKeys(KIND, scope)) {
    if (isAbandoned(parseRecord(deviceValues.read(key))?.savedAt)) removeDraft(key)
  }
}
