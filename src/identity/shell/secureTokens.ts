import { getRetryDelay } from '@/core/connectivity'
import type { SecureStorage } from '@/core/nativeSecureStorage'
import { isIOS } from '@/core/platform'
import { deviceValues, type KeptValues } from '@/core/webStorage'

const KEY = 'palvano.auth.tokens'
/**
 * Says whether the secure storage holds tokens. Unlike them, the mark goes when the application is deleted.
 */
const MARK = 'palvano.auth.secure-storage'

const RETRY_DELAY = 500
/**
 * While the application is visible, the phone is unlocked: after this many failures the storage is broken.
 */
const MOST_REFUSALS = 20

const pause = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds))

const isThere = async (storage: SecureStorage): Promise<boolean> =>
  (await storage.keys()).value.includes(KEY)

/** Whether this installation was opened before. Older shells always answer false. */
type AskForEarlierStart = () => Promise<boolean>

/**
 * An iPhone's keychain keeps the tokens when the application is deleted, so a new installation clears them.
 * A missing `MARK` alone doesn't prove a new installation: iOS may have cleared the web view's storage.
 */
async function ensureNativeInstallation(
  storage: SecureStorage,
  hasStartedBefore: AskForEarlierStart,
): Promise<void> {
  if (!isIOS() || deviceValues.read(MARK) !== null || (await hasStartedBefore())) return
  await storage.clear()
  deviceValues.write(MARK, 'empty')
}

async function read(storage: SecureStorage): Promise<string | null> {
  // On a locked phone, `keys` may be empty although tokens exist; then `get` fails, and is repeated.
  const isKept = deviceValues.read(MARK) === 'tokens' || (await isThere(storage))
  return isKept ? (await storage.get({ key: KEY })).value : null
}

/**
 * The system may start the application while the phone is locked, when the storage can't be read yet. Tokens
 * of a restored backup can never be read: later starts ask for them once, until the next sign-in replaces them.
 */
async function readPatiently(
  storage: SecureStorage,
  hasStartedBefore: AskForEarlierStart,
): Promise<string | null> {
  const mostRefusals = deviceValues.read(MARK) === 'unreadable' ? 1 : MOST_REFUSALS
  for (let refusals = 0; refusals < mostRefusals;) {
    try {
      await ensureNativeInstallation(storage, hasStartedBefore)
      return await read(storage)
    } catch {
      if (document.visibilityState === 'visible') refusals += 1
      if (refusals < mostRefusals) await pause(RETRY_DELAY)
    }
  }
  console.warn('[auth] the secure storage can not be read')
  // Without a mark, an iPhone still has to remove the tokens of a deleted application.
  if (!isIOS() || deviceValues.read(MARK) !== null) deviceValues.write(MARK, 'unreadable')
  return null
}

/** Synchronous access to the secure storage: read once here, then written in the background. */
export async function openSecureTokens(
  storage: SecureStorage,
  hasStartedBefore: AskForEarlierStart,
): Promise<Pick<KeptValues, 'read' | 'write' | 'remove'>> {
  let current = await readPatiently(storage, hasStartedBefore)
  let isSaving = false

  async function save(value: string | null): Promise<void> {
    if (value !== null) {
      await storage.set({ key: KEY, value })
      deviceValues.write(MARK, 'tokens')
    } else {
      if (await isThere(storage)) await storage.remove({ key: KEY })
      deviceValues.write(MARK, 'empty')
    }
  }

  /** Writes one value at a time, and repeats until the storage holds the latest one. */
  async function keep(value: string | null): Promise<void> {
    current = value
    if (isSaving) return
    isSaving = true
    let saved: string | null | undefined
    for (let failures = 0; saved !== current;) {
      const next = current
      try {
        await save(next)
        saved = next
        failures = 0
      } catch (error) {
        console.warn('[auth] the secure storage can not be written, will retry:', error)
        await pause(getRetryDelay(failures))
        failures += 1
      }
    }
    isSaving = false
  }

  return {
    read: () => current,
    write(_key, value) {
      void keep(value)
      return true
    },
    remove: () => void keep(null),
  }
}
