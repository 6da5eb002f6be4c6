import { isNative } from './platform'
import { VITE_IDENTITY_SERVER } from './trustedOrigins.json'

/** Addresses of this installation, fixed when the application is built. */
export const settings = {
  // An origin has no slash at its end, but addresses are often written with one.
  publicOrigin: (import.meta.env.VITE_PUBLIC_ORIGIN ?? 'https://app.palvano.example').replace(
    /\/+$/,
    '',
  ),
  apiOrigin: import.meta.env.VITE_API_ORIGIN ?? 'https://api.palvano.example',
  identityServer: import.meta.env.VITE_IDENTITY_SERVER ?? VITE_IDENTITY_SERVER,
  urlScheme: import.meta.env.VITE_URL_SCHEME ?? 'palvano',
  appStoreUrl: import.meta.env.VITE_APP_STORE_URL ?? 'https://palvano.example/ios',
  playStoreUrl: import.meta.env.VITE_PLAY_STORE_URL ?? 'https://palvano.example/android',
  // By default, the application's own server also offers its releases.
  get latestApkUrl(): string {
    return import.meta.env.VITE_LATEST_APK_URL ?? `${getAppOrigin()}/releases/palvano.apk`
  },
  get releaseManifestUrl(): string {
    return import.meta.env.VITE_RELEASE_MANIFEST_URL ?? `${getAppOrigin()}/releases/manifest.json`
  },
  supportEmail: import.meta.env.VITE_SUPPORT_EMAIL ?? 'support@palvano.example',
  /** Followed by a handle, this is the address of a public profile. */
  messengerUrl: import.meta.env.VITE_MESSENGER_URL ?? 'https://t.me',
  /** The bot that sends notifications. */
  botHandle: import.meta.env.VITE_BOT_HANDLE ?? 'palvano_bot',
  supportMessengerHandle: import.meta.env.VITE_SUPPORT_MESSENGER_HANDLE ?? 'palvano_support',
} as const

/**
 * The beginning of links that are shared with others. In native shells, `location.origin` is a local
 * address.
 */
export function getAppOrigin(): string {
  return isNative() || location.origin === 'null' ? settings.publicOrigin : location.origin
}

/** Empty in browsers: the API has the page's own origin. */
export const getApiOrigin = (): string => (isNative() ? settings.apiOrigin : '')

export { operator, uploader } from './legalSettings'
