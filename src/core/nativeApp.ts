import type { AppPlugin } from '@capacitor/app'

import { createNativeDoor } from './nativeDoor'

/** What a native shell tells about the application as a whole. */
export type NativeApp = Pick<AppPlugin, 'addListener' | 'getInfo' | 'getLaunchUrl' | 'getState'>

export const [provideNativeApp, getNativeApp] = createNativeDoor<NativeApp>()

/** What the installed shell calls its release. */
export async function readAppVersion(): Promise<string> {
  return (await getNativeApp().getInfo()).version
}
