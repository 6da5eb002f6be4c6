/** One cache for all releases, since they share most files. */
export const STORE = 'palvano-releases'
