export const COPIES_PREFIX = 'palvano-client-drafts:v2:'

/** One record for each draft, so that a typed letter doesn't write all drafts. */
export const copyKeyOf = (scope: string, draftId: string): string =>
  `${COPIES_PREFIX}${encodeURIComponent(scope)}:${draftId}`
