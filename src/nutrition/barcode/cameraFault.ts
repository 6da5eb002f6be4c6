/*
 * Maps the `name` of an error to a Russian message for the person scanning. A refused permission
 * has two texts, because the native shell and the browser keep that setting in different places.
 */
import { isNative } from '@/core/platform'

const NO_PERMISSION = 'Доступ к камере запрещён. Разрешите доступ в настройках браузера.'
const NO_NATIVE_PERMISSION =
  'Доступ к камере запрещён. Разрешите его в настройках устройства: Настройки → Palvano → Камера.'
const NO_CAMERA = 'Камера не найдена. Подключите камеру или попробуйте на телефоне.'

/** Says why the camera doesn't work, and what to do. */
export function describeCameraFault(error: unknown): string {
  if (!(error instanceof Error)) return 'Не удалось запустить камеру'
  switch (error.name) {
    case 'NotAllowedError':
    case 'SecurityError':
      return isNative() ? NO_NATIVE_PERMISSION : NO_PERMISSION
    case 'NotFoundError':
    case 'OverconstrainedError':
      return NO_CAMERA
    case 'NotReadableError':
      return 'Камера занята другим приложением. Закройте его и повторите попытку.'
    // The plain `Error` of `failWhenLost` has the name 'Error' and ends up here.
    default:
      return 'Не удалось запустить камеру. Попробуйте ещё раз.'
  }
}
