import { deviceValues } from '../webStorage'

/** The common prefix of one person's drafts of a kind. */
export const toDraftPrefix = (kind: string, scope: string): string =>
  `${kind}${encodeURIComponent(scope)}:`

export const listDraftKeys = (kind: string, scope: string): string[] =>
  deviceValues.listKeys().filter((key) => key.startsWith(toDraftPrefix(kind, scope)))

const MONTH = 30 * 24 * 60 * 60 * 1000

/** Drafts are deleted after a month. */
export const isAbandoned = (savedAt: unknown): boolean =>
  !(Date.now() - Date.parse(String(savedAt)) < MONTH)
