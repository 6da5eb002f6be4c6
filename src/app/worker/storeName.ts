/** One store for all releases: most of their files are the same. */
export const STORE = 'palvano-releases'
