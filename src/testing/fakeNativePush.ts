/*
 * Plays the push plugin in tests: listeners collect in an array, and the returned function calls
 * those added under the given name, in the order they were added. Each call of `playNativePush`
 * starts with an empty list.
 */
import { vi } from 'vitest'

import { provideNativePush, type NativePush } from '@/core/nativePush'

type Listener = Parameters<NativePush['addListener']>[1]

/** Plays a native shell with its push client. Returns the function that sends its events. */
export function playNativePush(answers: Partial<NativePush> = {}) {
  vi.stubGlobal('Capacitor', { isNativePlatform: () => true })
  const listeners: [name: string, listener: Listener][] = []
  const nothing = async (): Promise<void> => undefined
  provideNativePush({
    checkPermissions: async () => ({ receive: 'granted' }),
    requestPermissions: async () => ({ receive: 'granted' }),
    getToken: async () => ({ token: 'phone' }),
    deleteToken: nothing,
    removeAllDeliveredNotifications: nothing,
    createChannel: nothing,
    // If `answers` brings its own `addListener`, this list stays empty and the returned function
    // reaches nobody.
    addListener: (name, listener) => listeners.push([name, listener]),
    ...answers,
  })
  return (event: string, notification: Parameters<Listener>[0]['notification']): void => {
    for (const [name, listener] of listeners) if (name === event) listener({ notification })
  }
}
