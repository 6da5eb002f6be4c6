import * as z from 'zod'

/** The key of an uploaded file; `checkFiles` says whether the record may refer to it. */
export const storageKey = z.string('Сначала загрузите файл').min(1, 'Сначала загрузите файл')
