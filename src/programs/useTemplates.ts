import { useProgramTemplates } from './queries'

/** The templates that a new program can be made of. */
export const useTemplates = () => useProgramTemplates({ page: 1, pageSize: 50 })
