/** The page size of all lists of programs and templates. */
export const PAGE_SIZE = 12
