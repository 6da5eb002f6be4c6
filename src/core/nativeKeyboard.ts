import type { KeyboardPlugin } from '@capacitor/keyboard'

/** What a native shell tells about the on-screen keyboard and can do with it. */
export type NativeKeyboard = Pick<KeyboardPlugin, 'addListener' | 'hide'>

let loadPlugin: (() => Promise<NativeKeyboard>) | undefined

/** Called by the native builds, which alone carry the keyboard plugin. */
export function provideNativeKeyboard(load: () => Promise<NativeKeyboard>) {
  loadPlugin = load
}

export async function loadNativeKeyboard(): Promise<NativeKeyboard | undefined> {
  return loadPlugin?.()
}
