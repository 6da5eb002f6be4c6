/** Dialogs opened by a program's header. */
export type ProgramDialog = 'import' | 'next-mesocycle' | 'template' | 'deletion'
