import { isRecord } from './isRecord'
import { isNative } from './platform'
import { getApiOrigin, settings } from './settings'
import { endsWithin } from './timeout'

const FIREBASE_KEYS = [
  'apiKey',
  'authDomain',
  'projectId',
  'storageBucket',
  'messagingSenderId',
  'appId',
  'vapidKey',
] as const

export type FirebaseWebConfig = Record<(typeof FIREBASE_KEYS)[number], string>

export interface AppConfig {
  apiUrl: string
  /** Whether token requests go through a proxy on the page's own origin. */
  iosSameOriginTokenRelayEnabled: boolean
  keycloakUrl: string
  keycloakRealm: string
  keycloakClientId: string
  firebase?: FirebaseWebConfig
  /** Base address of the devices' push streams, which are used where `firebase` is missing. */
  pushStreamUrl?: string
}

export type AppConfigSource = 'server' | 'fallback' | 'native'

const READ_TIMEOUT = 10_000
const START_PATIENCE = 3000
const REALM = { keycloakRealm: 'palvano', keycloakClientId: 'palvano-auth-client' }

let config: AppConfig | null = null
let source: AppConfigSource | null = null
let reading: Promise<AppConfig> | null = null

const isPublicOrigin = (): boolean => location.origin === settings.publicOrigin

/** In production the built-in addresses count; elsewhere `/config.json` names others. */
const isInProduction = (): boolean => isNative() || isPublicOrigin()

const getDefaults = (): AppConfig => ({
  apiUrl: getApiUrl(),
  iosSameOriginTokenRelayEnabled: isPublicOrigin(),
  keycloakUrl: isInProduction() ? settings.identityServer : 'http://localhost:18080',
  ...REALM,
})

function takeDefaults(): AppConfig {
  config ??= getDefaults()
  source ??= isNative() ? 'native' : 'fallback'
  return config
}

const isFilled = (value: unknown): value is string =>
  typeof value === 'string' && value.trim() !== ''

/** An incomplete configuration is ignored: it would fail only later, when push is switched on. */
function readFirebaseConfig(value: unknown): FirebaseWebConfig | undefined {
  if (!isRecord(value)) return undefined
  const entries = FIREBASE_KEYS.map((key) => [key, value[key]] as const)
  if (!entries.every(([, text]) => isFilled(text))) return undefined
  return Object.fromEntries(entries) as FirebaseWebConfig
}

function mergeRuntimeConfig(body: unknown, base: AppConfig): AppConfig {
  if (!isRecord(body)) throw new Error('Invalid runtime config')
  const text = (key: keyof AppConfig, fallback: string): string => {
    const value = body[key]
    return isFilled(value) ? value : fallback
  }
  const relay = body.iosSameOriginTokenRelayEnabled
  const firebase = readFirebaseConfig(body.firebase)
  const push = {
    ...(firebase && { firebase }),
    ...(isFilled(body.pushStreamUrl) && { pushStreamUrl: body.pushStreamUrl }),
  }
  // The file is read there during a session, which another identity server would end.
  if (isPublicOrigin()) return { ...base, ...push }
  return {
    apiUrl: text('apiUrl', base.apiUrl),
    iosSameOriginTokenRelayEnabled:
      typeof relay === 'boolean' ? relay : base.iosSameOriginTokenRelayEnabled,
    keycloakUrl: text('keycloakUrl', base.keycloakUrl),
    keycloakRealm: text('keycloakRealm', base.keycloakRealm),
    keycloakClientId: text('keycloakClientId', base.keycloakClientId),
    ...push,
  }
}

async function fetchRuntimeConfig(): Promise<AppConfig> {
  try {
    const response = await fetch('/config.json', {
      cache: 'no-store',
      signal: AbortSignal.timeout(READ_TIMEOUT),
    })
    if (!response.ok) throw new Error(`HTTP ${response.status}`)
    config = mergeRuntimeConfig(await response.json(), config ?? getDefaults())
    source = 'server'
    return config
  } catch {
    return takeDefaults() // the application starts with the built-in addresses
  }
}

const readRuntimeConfig = (): Promise<AppConfig> =>
  (reading ??= fetchRuntimeConfig().finally(() => {
    reading = null
  }))

export const isReadingAppConfig = (): boolean => reading !== null

/** Falls back to the defaults after `patience` milliseconds. A later answer still replaces them. */
export async function loadAppConfig(patience = START_PATIENCE): Promise<AppConfig> {
  if (config) return config
  if (isInProduction() || !navigator.onLine) return takeDefaults()
  await endsWithin(readRuntimeConfig(), patience)
  return takeDefaults()
}

export async function reloadAppConfig(): Promise<AppConfig> {
  if (!navigator.onLine) return takeDefaults()
  return readRuntimeConfig()
}

/** Reads `/config.json` again if the application has started with the defaults. */
export async function completeAppConfig(): Promise<void> {
  if (source === 'fallback' && !isPublicOrigin()) await reloadAppConfig()
}

export function getAppConfig(): AppConfig {
  if (!config) throw new Error('Config not loaded. Call loadAppConfig() first.')
  return config
}

/** The API's base address, available before the configuration is loaded. */
export const getApiUrl = (): string =>
  (config?.apiUrl ?? `${getApiOrigin()}/api/v1.0`).replace(/\/$/, '')

export function getAppConfigSource(): AppConfigSource | null {
  return source
}
