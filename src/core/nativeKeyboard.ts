/*
 * Passes the keyboard plugin from start-up to its users, typed with two members only.
 */
import type { KeyboardPlugin } from '@capacitor/keyboard'

import { createNativeDoor } from './nativeDoor'

export type NativeKeyboard = Pick<KeyboardPlugin, 'addListener' | 'hide'>

export const [provideNativeKeyboard, getNativeKeyboard] = createNativeDoor<NativeKeyboard>()
