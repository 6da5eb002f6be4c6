/** What a program's header opens. */
export type ProgramDialog = 'import' | 'next-mesocycle' | 'template' | 'deletion'
