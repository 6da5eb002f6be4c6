/** Addresses of this installation, fixed when the application is built. */
export const settings = {
  publicOrigin: import.meta.env.VITE_PUBLIC_ORIGIN ?? 'https://app.palvano.example',
  apiOrigin: import.meta.env.VITE_API_ORIGIN ?? 'https://api.palvano.example',
  identityServer: import.meta.env.VITE_IDENTITY_SERVER ?? 'https://id.palvano.example',
  urlScheme: import.meta.env.VITE_URL_SCHEME ?? 'palvano',
  appStoreUrl: import.meta.env.VITE_APP_STORE_URL ?? 'https://palvano.example/ios',
  playStoreUrl: import.meta.env.VITE_PLAY_STORE_URL ?? 'https://palvano.example/android',
  latestApkUrl: import.meta.env.VITE_LATEST_APK_URL ?? 'https://palvano.example/palvano.apk',
  supportEmail: import.meta.env.VITE_SUPPORT_EMAIL ?? 'support@palvano.example',
  supportMessengerUrl:
    import.meta.env.VITE_SUPPORT_MESSENGER_URL ?? 'https://palvano.example/messenger',
} as const
