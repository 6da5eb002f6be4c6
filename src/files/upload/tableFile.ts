import { formatFileSize } from '@/core/format'

const MEBIBYTE = 1024 * 1024
const ATTACHMENT_MAX_SIZE_BYTES = 10 * MEBIBYTE
export const LONGEST_TITLE = 200
export const LONGEST_NOTE = 500

/** By file name extension: the type that browsers report depends on the programs installed. */
const SPREADSHEET_CONTENT_TYPES: Readonly<Record<string, string>> = {
  xlsx: 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
  xls: 'application/vnd.ms-excel',
  csv: 'text/csv',
}

export const ACCEPTED_ENDINGS = Object.keys(SPREADSHEET_CONTENT_TYPES)
  .map((ending) => `.${ending}`)
  .join(',')

/** The content type of a table file; undefined for other files. */
export function contentTypeOf({ name }: File): string | undefined {
  const [, ending = ''] = /\.([^.]*)$/.exec(name.toLowerCase()) ?? []
  return Object.hasOwn(SPREADSHEET_CONTENT_TYPES, ending)
    ? SPREADSHEET_CONTENT_TYPES[ending]
    : undefined
}

export const suggestTitle = ({ name }: File): string =>
  name.replace(/\.[^.]*$/, '').slice(0, LONGEST_TITLE)

export interface FileFault {
  title: string
  description?: string
}

/** Why a file can't be uploaded, else undefined. */
export function findFault(file: File): FileFault | undefined {
  if (!contentTypeOf(file)) {
    return {
      title: 'Неподдерживаемый формат файла',
      description: 'Поддерживаются только xlsx, xls и csv.',
    }
  }
  if (file.size > ATTACHMENT_MAX_SIZE_BYTES) {
    return {
      title: 'Файл слишком большой',
      description: `Максимальный размер — 10 МБ. Выбранный файл: ${formatFileSize(file.size)}.`,
    }
  }
  if (file.size === 0) return { title: 'Нельзя загрузить пустой файл' }
  return undefined
}
