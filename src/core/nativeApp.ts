import { isRecord } from './isRecord'
import { isNative } from './platform'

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

interface ShellWindow {
  Capacitor?: {
    nativePromise?: (plugin: string, method: string, options: object) => Promise<unknown>
  }
}

/** What the installed shell calls its release; a browser has none. */
export async function readAppVersion(): Promise<string | undefined> {
  if (!isNative()) return undefined
  const { Capacitor: bridge } = window as ShellWindow
  const info = await bridge?.nativePromise?.('App', 'getInfo', {})
  return isRecord(info) && typeof info.version === 'string' ? info.version : undefined
}
