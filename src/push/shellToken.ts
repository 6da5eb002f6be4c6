import { probeServer } from '@/core/connectivity'
import { getNativePush } from '@/core/nativePush'
import { withTimeout } from '@/core/timeout'
import { deviceValues } from '@/core/webStorage'

/** Milliseconds. Offline, there may never be an answer, and all tabs would wait for the lock. */
export const TOKEN_PATIENCE = 15_000

/** Set while the shell may have a valid push token. */
const KEY = 'palvano-push-shell-token'

export async function getShellToken(): Promise<string> {
  const plugin = getNativePush()
  deviceValues.write(KEY, '1')
  const { token } = await plugin.getToken()
  if (!token) throw new Error('The shell has no token')
  return token
}

/** Deletes the shell's push token. Without a connection it fails and is repeated later. */
export async function dropShellToken(): Promise<void> {
  if (!deviceValues.read(KEY)) return
  try {
    const plugin = getNativePush()
    await plugin.removeAllDeliveredNotifications()
    await withTimeout(plugin.deleteToken(), TOKEN_PATIENCE, 'It is still there')
    // Android answers at once, and never says that it had no connection.
    if (await probeServer()) deviceValues.remove(KEY)
  } catch (error) {
    console.warn('[push] the token was not dropped:', error)
  }
}
