import { getNativePush } from '@/core/nativePush'
import { withTimeout } from '@/core/timeout'
import { deviceValues } from '@/core/webStorage'

/** Without a connection the vendor's client may never answer, and others wait for their turn. */
const PATIENCE = 15_000

/** Stands as long as the shell may still be reached by a token that it gave us. */
const KEY = 'palvano-push-shell-token'

export async function getShellToken(): Promise<string> {
  const plugin = getNativePush()
  deviceValues.write(KEY, '1')
  const { token } = await withTimeout(plugin.getToken(), PATIENCE, 'No token came')
  if (!token) throw new Error('The shell has no token')
  return token
}

/** From now on no push comes. Without a connection the token stays, and is dropped another time. */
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
