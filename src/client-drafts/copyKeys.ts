export const COPIES_PREFIX = 'palvano-client-drafts:v2:'

/** The scope of a copy's key. */
export const scopeOfKey = (key: string): string =>
  decodeURIComponent(key.slice(COPIES_PREFIX.length, key.lastIndexOf(':')))

/** One record for each draft, so that a typed letter doesn't write all drafts. */
export const copyKeyOf = (scope: string, draftId: string): string =>
  `${COPIES_PREFIX}${encodeURIComponent(scope)}:${draftId}`
