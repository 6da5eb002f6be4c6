/*
 * Tells spreadsheets from a client's other attachments by the ending of the file name, whatever
 * its case.
 */
import type { ClientAttachment } from '@/domain/attachment'

const SPREADSHEET_EXTENSIONS = ['.xlsx', '.xls', '.csv']

export const isSpreadsheet = ({ originalFileName }: ClientAttachment): boolean =>
  SPREADSHEET_EXTENSIONS.some((extension) => originalFileName.toLowerCase().endsWith(extension))
