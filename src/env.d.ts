interface ImportMetaEnv {
  readonly VITE_PUBLIC_ORIGIN?: string
  readonly VITE_API_ORIGIN?: string
  readonly VITE_IDENTITY_SERVER?: string
  readonly VITE_URL_SCHEME?: string
  readonly VITE_APP_STORE_URL?: string
  readonly VITE_PLAY_STORE_URL?: string
  readonly VITE_LATEST_APK_URL?: string
  readonly VITE_SUPPORT_EMAIL?: string
  readonly VITE_SUPPORT_MESSENGER_URL?: string
}
