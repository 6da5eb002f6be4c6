import { getNativePush } from '@/core/nativePush'
import { withTimeout } from '@/core/timeout'
import { deviceValues } from '@/core/webStorage'

/** Milliseconds. Offline, the plugin may never answer, and later calls would wait for the lock. */
const PATIENCE = 15_000

/** Set while the shell may have a valid push token. */
const KEY = 'palvano-push-shell-token'

export async function getShellToken(): Promise<string> {
  const plugin = getNativePush()
  deviceValues.write(KEY, '1')
  const { token } = await withTimeout(plugin.getToken(), PATIENCE, 'No token came')
  if (!token) throw new Error('The shell has no token')
  return token
}

/** Deletes the shell's push token. Without a connection it fails and is repeated later. */
export async function dropShellToken(): Promise<void> {
  if (!deviceValues.read(KEY)) return
  try {
    const plugin = getNativePush()
    await plugin.removeAllDeliveredNotifications()
    await withTimeout(plugin.deleteToken(), PATIENCE, 'It is still there')
    deviceValues.remove(KEY)
  } catch (error) {
    console.warn('[push] the token was not dropped:', error)
  }
}
