type KeyboardEventName =
  | 'keyboardWillShow'
  | 'keyboardDidShow'
  | 'keyboardWillHide'
  | 'keyboardDidHide'

/** What a native shell tells about the on-screen keyboard and can do with it. */
export interface NativeKeyboard {
  addListener: (event: KeyboardEventName, listener: () => void) => unknown
  hide: () => Promise<void>
}

let loadPlugin: (() => Promise<NativeKeyboard>) | undefined

/** Called by the native builds, which alone carry the keyboard plugin. */
export function provideNativeKeyboard(load: () => Promise<NativeKeyboard>) {
  loadPlugin = load
}

export async function loadNativeKeyboard(): Promise<NativeKeyboard | undefined> {
  return loadPlugin?.()
}
