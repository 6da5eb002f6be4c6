import type { AppPlugin } from '@capacitor/app'

import { createNativeDoor } from './nativeDoor'

export type NativeApp = Pick<AppPlugin, 'addListener' | 'getInfo' | 'getLaunchUrl' | 'getState'>

export const [provideNativeApp, getNativeApp] = createNativeDoor<NativeApp>()

/** The version of the installed Android or iOS application. */
export async function readAppVersion(): Promise<string> {
  return (await getNativeApp().getInfo()).version
}
