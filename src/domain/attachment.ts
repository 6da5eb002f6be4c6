/** A file that the trainer keeps for a client. */
export interface ClientAttachment {
  id: string
  title: string
  note: string | null
  originalFileName: string
  contentType: string
  sizeBytes: number
  createdOnUtc: string
}

/** Attachments that are not CSV are workbooks. */
export function isCsv({ contentType }: ClientAttachment): boolean {
  const type = contentType.toLowerCase()
  return type.includes('csv') || type === 'text/plain'
}

/** One sheet of a workbook or CSV file, as text. */
export interface ParsedSheet {
  /** Unique within the file. */
  name: string
  /** A row may be shorter than the sheet is wide. */
  rows: readonly (readonly (string | null)[])[]
  columnCount: number
}

export interface AttachmentContent {
  sheets: ParsedSheet[]
  /** Says which part of the file could not be read. */
  warning?: string
}
