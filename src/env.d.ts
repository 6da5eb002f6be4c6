/**
 * Adds the app's build settings and a browser property to the global types, with no effect at run
 * time. The interfaces merge with those of Vite and the DOM only while the file has no top-level
 * import or export. Every setting is optional, so code that reads one must handle undefined. Vite
 * puts `VITE_` variables into the client bundle, so none may hold a secret.
 */
interface ImportMetaEnv {
  readonly VITE_PUBLIC_ORIGIN?: string
  readonly VITE_API_ORIGIN?: string
  readonly VITE_IDENTITY_SERVER?: string
  readonly VITE_URL_SCHEME?: string
  readonly VITE_APP_STORE_URL?: string
  readonly VITE_PLAY_STORE_URL?: string
  readonly VITE_LATEST_APK_URL?: string
  readonly VITE_RELEASE_MANIFEST_URL?: string
  readonly VITE_SUPPORT_EMAIL?: string
  readonly VITE_MESSENGER_URL?: string
  readonly VITE_BOT_HANDLE?: string
  readonly VITE_SUPPORT_MESSENGER_HANDLE?: string
  readonly VITE_OPERATOR_NAME?: string
  readonly VITE_OPERATOR_TAX_NUMBER?: string
  readonly VITE_OPERATOR_REGISTRATION_NUMBER?: string
  readonly VITE_OPERATOR_POSTAL_ADDRESS?: string
  readonly VITE_HOSTING_COMPANY?: string
  readonly VITE_MAIL_COMPANY?: string
  readonly VITE_AI_SERVICES?: string
  readonly VITE_AI_COMPANIES?: string
  readonly VITE_AI_COUNTRIES?: string
  readonly VITE_LEGAL_FIRST_EDITION_DATE?: string
  readonly VITE_LEGAL_EDITION_DATE?: string
  readonly VITE_UPLOADER_ORIGINAL_PACKAGE?: string
  readonly VITE_UPLOADER_ORIGINAL_VERSION?: string
  readonly VITE_UPLOADER_ORIGINAL_MAKER?: string
  readonly VITE_UPLOADER_ORIGINAL_DIGEST?: string
  readonly VITE_UPLOADER_ORIGINAL_URL?: string
  readonly VITE_UPLOADER_SNAPSHOTS_URL?: string
  readonly VITE_UPLOADER_LICENSE_URL?: string
}

/**
 * Both levels are optional: read `navigator.connection?.saveData`, and take undefined as unknown.
 */
interface Navigator {
  /** Missing in some browsers. */
  readonly connection?: { readonly saveData?: boolean }
}
