/** A client's spreadsheet that is being turned into a program. */
export interface ImportSession {
  id: string
  status: 'pending' | 'generating' | 'generated' | 'imported' | 'failed'
  /**
   * The type doesn't tie this to `status`, so the compiler asks for a null check even where the
   * status is 'imported'. The same holds for `draft` and 'generated'.
   */
  importedProgramId: string | null
  programName: string | null
  errorMessage: string | null
  draft: { program: { name: string } } | null
}

export interface ImportRequest {
  clientId: string
  attachmentId: string
  startDate: string
  durationWeeks: number
}

export interface ImportAiState {
  consent: { accepted: boolean }
  activeImport: { hasActiveImport: boolean }
}
