import { getRetryDelay } from '@/core/connectivity'
import type { SecureStorage } from '@/core/nativeSecureStorage'
import { isIOS } from '@/core/platform'
import { deviceValues, type KeptValues } from '@/core/webStorage'

const KEY = 'palvano.auth.tokens'
/** What the secure storage holds. A deleted application takes this mark along, and not what it tells of. */
const MARK = 'palvano.auth.secure-storage'

const RETRY_DELAY = 500
/** Whoever looks at the application has unlocked the phone: what can't be read for so long never can. */
const MOST_REFUSALS = 20

const pause = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds))

const isThere = async (storage: SecureStorage): Promise<boolean> =>
  (await storage.keys()).value.includes(KEY)

/** Whether this installation has been opened before; older shells can't tell. */
type AskForEarlierStart = () => Promise<boolean>

/**
 * An iPhone's keychain outlives the application, and with it whoever was signed in. But the phone may
 * also have cleared what its web view kept, the mark among it: then nobody has left.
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
  // A locked phone may tell that there is nothing.
  const isKept = deviceValues.read(MARK) === 'tokens' || (await isThere(storage))
  return isKept ? (await storage.get({ key: KEY })).value : null
}

/** The system may start the application while the phone is locked: what it holds then opens later. */
async function readPatiently(
  storage: SecureStorage,
  hasStartedBefore: AskForEarlierStart,
): Promise<string | null> {
  for (let refusals = 0; refusals < MOST_REFUSALS;) {
    try {
      await ensureNativeInstallation(storage, hasStartedBefore)
      return await read(storage)
    } catch {
      if (document.visibilityState === 'visible') refusals += 1
      await pause(RETRY_DELAY)
    }
  }
  console.warn('[auth] the secure storage can not be read')
  if (deviceValues.read(MARK) === 'tokens') deviceValues.write(MARK, 'empty') // or each start would wait
  return null
}

/** The phone's secure storage, read once and from then on written behind what the page knows. */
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

  /** One write after the other, until the storage holds the latest. */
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
