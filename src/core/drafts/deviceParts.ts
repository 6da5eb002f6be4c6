import { parseRecord } from '../isRecord'
import { deviceValues } from '../webStorage'
import { isAbandoned, listDraftKeys } from './keys'
import type { DraftStore } from './useDraftParts'

/** A number or text as it was entered, or the storage key or name of an uploaded file. */
export type DraftPart = string | number

const isPart = (value: unknown): value is DraftPart =>
  typeof value === 'string' || typeof value === 'number'

/** Stores all parts of a draft in one entry of the local storage; for drafts with short parts. */
export const deviceParts: DraftStore<DraftPart> = {
  read: (key) =>
    Object.entries(parseRecord(deviceValues.read(key))?.parts ?? {}).flatMap(([name, part]) =>
      isPart(part) ? [[name, part] as [string, DraftPart]] : [],
    ),
  write(key, changes) {
    const parts = new Map(deviceParts.read(key))
    for (const [name, part] of changes) {
      parts.delete(name) // a changed part moves to the end, so that a replaced photo is the last one
      if (part !== undefined) parts.set(name, part)
    }
    if (parts.size > 0) {
      const draft = { savedAt: new Date().toISOString(), parts: Object.fromEntries(parts) }
      return deviceValues.write(key, JSON.stringify(draft))
    }
    deviceValues.remove(key)
    return true
  },
}

export function sweepParts(kind: string, scope: string): void {
  for (const key of listDraftKeys(kind, scope)) {
    if (isAbandoned(parseRecord(deviceValues.read(key))?.savedAt)) deviceValues.remove(key)
  }
}
