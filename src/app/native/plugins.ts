/*
 * Gathers the Capacitor plugins of the native shell and passes them on by two routes.
 * `handInPlugins` gives them to providers in `core`, so that code elsewhere depends on interfaces
 * there and not on the plugins. Those for the session are bundled in one object, which the shell's
 * start passes straight to the session code. The shell calls `handInPlugins` as its first step,
 * ahead of the steps that may reach a plugin through `core`.
 */
import { Media } from '@capacitor-community/media'
import { App } from '@capacitor/app'
import { Browser } from '@capacitor/browser'
import { registerPlugin, SystemBars } from '@capacitor/core'
import { Keyboard } from '@capacitor/keyboard'
import { LocalNotifications } from '@capacitor/local-notifications'
import { Share } from '@capacitor/share'
import { SplashScreen } from '@capacitor/splash-screen'
import { SecureStoragePlugin } from 'capacitor-secure-storage-plugin'

import { provideNativeApp } from '@/core/nativeApp'
import { provideNativeBarcodeScanner, type NativeBarcodeScanner } from '@/core/nativeBarcodeScanner'
import { provideNativeBrowser } from '@/core/nativeBrowser'
import { provideNativeKeyboard } from '@/core/nativeKeyboard'
import {
  provideNativeMedia,
  type NativeCamera,
  type NativeMedia,
  type NativeUploader,
} from '@/core/nativeMedia'
import { provideNativeNotifications } from '@/core/nativeNotifications'
import { provideNativePush, type NativePush } from '@/core/nativePush'
import { provideSecureStorage } from '@/core/nativeSecureStorage'
import type { AuthSession } from '@/identity/shell/signInWindow'

/** Used directly only in this folder. */
export { App, Media, Share, SplashScreen, SystemBars }

/**
 * Takes the content as bare base64, without the prefix of a data URL. A result of `shared: false`
 * is no error: `shareFile` turns it into 'cancelled'.
 */
export const PalvanoFiles = registerPlugin<{
  shareBytes: (file: {
    name: string
    mimeType: string
    base64: string
  }) => Promise<{ shared: boolean }>
}>('PalvanoFiles')

/**
 * The launch info is typed as unknown, so its shape has to be checked before a field is used.
 */
export const PalvanoSystemUi = registerPlugin<{
  getLaunchInfo: () => Promise<unknown>
  /** Android only. */
  setWindowBackground: (options: { color: string }) => Promise<void>
}>('PalvanoSystemUi')

/** Registers the plugins with `core`, through which the other folders use them. */
export function handInPlugins(): void {
  provideNativeApp(App)
  provideNativeBrowser(Browser)
  provideSecureStorage(SecureStoragePlugin)
  provideNativeKeyboard(Keyboard)
  provideNativeNotifications(LocalNotifications)
  // `registerPlugin` returns a proxy at once: a plugin absent from the native build fails only
  // when one of its methods is called.
  provideNativeBarcodeScanner(registerPlugin<NativeBarcodeScanner>('BarcodeScanner'))
  provideNativePush(registerPlugin<NativePush>('FirebaseMessaging'))
  provideNativeMedia({
    camera: registerPlugin<NativeCamera>('Camera'),
    media: registerPlugin<NativeMedia>('PalvanoMedia'),
    uploader: registerPlugin<NativeUploader>('PalvanoUploader'),
  })
}

/** Plugins needed for the session, before anything else starts. */
export const sessionPlugins = {
  app: App,
  browser: Browser,
  authSession: registerPlugin<AuthSession>('AuthSession'),
  secureStorage: SecureStoragePlugin,
}
