import type { ClientAttachment } from '@/domain/attachment'

const EXTENSIONS = ['.xlsx', '.xls', '.csv']

export const isSpreadsheet = ({ originalFileName }: ClientAttachment): boolean =>
  EXTENSIONS.some((extension) => originalFileName.toLowerCase().endsWith(extension))
