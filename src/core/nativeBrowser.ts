import type { BrowserPlugin } from '@capacitor/browser'

import { showApiErrorToast } from './errorToast'
import { createNativeDoor } from './nativeDoor'

/** The browser that a native shell opens over the application. */
export type NativeBrowser = Pick<BrowserPlugin, 'addListener' | 'close' | 'open'>

const [provideNativeBrowser, getNativeBrowser] = createNativeDoor<NativeBrowser>()
export { provideNativeBrowser }

export async function openInNativeBrowser(
  url: string,
  failureText = 'Не удалось открыть страницу',
): Promise<void> {
  try {
    await getNativeBrowser().open({ url })
  } catch (error) {
    showApiErrorToast(error, failureText)
  }
}
