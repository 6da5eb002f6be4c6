import * as z from 'zod'

const key = (folder: 'image' | 'video' | 'audio', message: string) =>
  z.string(message).regex(new RegExp(`^(${folder}|seeds)/[\\w-]+\\.\\w+$`), message)

/** Storage keys in requests: each schema accepts only uploaded or seeded files of its kind. */
export const imageKey = key('image', 'Сначала загрузите фото')
export const videoKey = key('video', 'Сначала загрузите видео')
export const mediaKey = z.union([imageKey, videoKey, key('audio', 'Сначала загрузите запись')])
