import type { AppPlugin } from '@capacitor/app'

/** What a native shell tells about the application as a whole. */
export type NativeApp = Pick<AppPlugin, 'addListener' | 'getInfo' | 'getLaunchUrl' | 'getState'>

let loadPlugin: (() => Promise<NativeApp>) | undefined

/** Called by the native builds, which alone carry the plugin. */
export function provideNativeApp(load: () => Promise<NativeApp>): void {
  loadPlugin = load
}

export async function loadNativeApp(): Promise<NativeApp | undefined> {
  return loadPlugin?.()
}

/** What the installed shell calls its release; a browser has none. */
export async function readAppVersion(): Promise<string | undefined> {
  const app = await loadNativeApp()
  return (await app?.getInfo())?.version
}
