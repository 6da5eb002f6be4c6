import type { BrowserPlugin } from '@capacitor/browser'

import { createNativeDoor } from './nativeDoor'

/** The browser that a native shell opens over the application. */
export type NativeBrowser = Pick<BrowserPlugin, 'addListener' | 'close' | 'open'>

export const [provideNativeBrowser, getNativeBrowser] = createNativeDoor<NativeBrowser>()
