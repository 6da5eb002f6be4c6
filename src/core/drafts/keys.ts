import { deviceValues } from '../webStorage'

/** What the keys of one person's drafts begin with. */
export const toDraftPrefix = (kind: string, scope: string): string =>
  `${kind}${encodeURIComponent(scope)}:`

export const listDraftKeys = (kind: string, scope: string): string[] =>
  deviceValues.listKeys().filter((key) => key.startsWith(toDraftPrefix(kind, scope)))

const MONTH = 30 * 24 * 60 * 60 * 1000

/** Nobody goes on with a draft after a month; until then, what was typed is worth its few bytes. */
export const isAbandoned = (savedAt: unknown): boolean =>
  !(Date.now() - Date.parse(String(savedAt)) < MONTH)
