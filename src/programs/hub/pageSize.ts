/** Of every list of programs and templates. */
export const PAGE_SIZE = 12
