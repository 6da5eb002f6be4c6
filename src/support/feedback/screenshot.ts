import type { PhotoSize } from '@/media/drawPhoto'
import type { ImageFaultTexts } from '@/media/images'
import { preparePhoto } from '@/media/preparePhoto'

export const SCREENSHOT_FAULTS: ImageFaultTexts = {
  wrongType: 'Поддерживаются только JPEG, PNG и WebP.',
  empty: 'Нельзя загрузить пустой файл.',
  tooLarge: 'Файл слишком большой. Максимум 5 МБ.',
}

/**
 * As large as iPhones can draw, so that small text stays readable, also in a screenshot of a whole long page.
 */
const SIZE: PhotoSize = { longestSide: 16_384, mostPixels: 16_000_000, quality: 0.85 }

/**
 * Removes metadata, such as the place where a photo was taken. That may make a file larger than allowed, which
 * a lower quality prevents.
 */
export const prepareScreenshot = (file: File): Promise<File> =>
  preparePhoto(file, SCREENSHOT_FAULTS, SIZE).catch(() =>
    preparePhoto(file, SCREENSHOT_FAULTS, { ...SIZE, quality: 0.6 }),
  )
