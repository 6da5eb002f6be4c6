import { isAbandoned } from './drafts/keys'
import { parseRecord } from './isRecord'
import { forgetFiles } from './uploads/keptFiles'
import { deviceValues } from './webStorage'

/** Removes abandoned drafts, with their files, of everybody who has ever signed in on this device. */
export async function sweepDrafts(): Promise<void> {
  for (const key of deviceValues.listKeys().filter((key) => key.startsWith('palvano:'))) {
    const draft = parseRecord(deviceValues.read(key))
    if (draft && 'savedAt' in draft && isAbandoned(draft.savedAt)) deviceValues.remove(key)
  }
  await forgetFiles(({ keptAt }) => isAbandoned(keptAt))
}
