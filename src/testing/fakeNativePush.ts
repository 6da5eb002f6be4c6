import { vi } from 'vitest'

import { provideNativePush, type NativePush } from '@/core/nativePush'

type Listener = Parameters<NativePush['addListener']>[1]

/** Stands for the shell around the page and the vendor's client in it; gives what makes it speak. */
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
    addListener: (name, listener) => listeners.push([name, listener]),
    ...answers,
  })
  return (event: string, notification: Parameters<Listener>[0]['notification']): void => {
    for (const [name, listener] of listeners) if (name === event) listener({ notification })
  }
}
