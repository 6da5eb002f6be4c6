/** What a program's header opens. */
export type ProgramDialog = 'next-mesocycle' | 'template' | 'deletion'
