/** What a native shell tells about the application as a whole. */
export interface NativeApp {
  addListener: (
    event: 'appStateChange',
    listener: (state: { isActive: boolean }) => void,
  ) => unknown
}

let loadPlugin: (() => Promise<NativeApp>) | undefined

/** Called by the native builds, which alone carry the plugin. */
export function provideNativeApp(load: () => Promise<NativeApp>): void {
  loadPlugin = load
}

export async function loadNativeApp(): Promise<NativeApp | undefined> {
  return loadPlugin?.()
}
