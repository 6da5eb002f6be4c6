import type { BrowserPlugin } from '@capacitor/browser'

/** The browser that a native shell opens over the application. */
export type NativeBrowser = Pick<BrowserPlugin, 'addListener' | 'close' | 'open'>

let loadPlugin: (() => Promise<NativeBrowser>) | undefined

/** Called by the native builds, which alone carry the plugin. */
export function provideNativeBrowser(load: () => Promise<NativeBrowser>): void {
  loadPlugin = load
}

export async function loadNativeBrowser(): Promise<NativeBrowser> {
  if (!loadPlugin) throw new Error('This shell opens no pages')
  return loadPlugin()
}
