import type { KeyboardPlugin } from '@capacitor/keyboard'

import { createNativeDoor } from './nativeDoor'

/** What a native shell tells about the on-screen keyboard and can do with it. */
export type NativeKeyboard = Pick<KeyboardPlugin, 'addListener' | 'hide'>

export const [provideNativeKeyboard, getNativeKeyboard] = createNativeDoor<NativeKeyboard>()
