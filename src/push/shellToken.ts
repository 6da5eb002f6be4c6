import { loadNativePush } from '@/core/nativePush'
import { deviceValues } from '@/core/webStorage'

/** Stands as long as the shell may still be reached by a token that it gave us. */
const KEY = 'palvano-push-shell-token'

export async function getShellToken(): Promise<string> {
  const plugin = await loadNativePush()
  deviceValues.write(KEY, '1')
  const { token } = await plugin.getToken()
  if (!token) throw new Error('The shell has no token')
  return token
}

/** From now on no push comes. Without a connection the token stays, and is dropped another time. */
export async function dropShellToken(): Promise<void> {
  if (!deviceValues.read(KEY)) return
  try {
    const plugin = await loadNativePush()
    await plugin.removeAllDeliveredNotifications()
    await plugin.deleteToken()
    deviceValues.remove(KEY)
  } catch (error) {
    console.warn('[push] the token was not dropped:', error)
  }
}
