/*
 * Plays the app plugin in tests by keeping its listeners on a private EventTarget, which the
 * returned function dispatches to by event name. Events are not stored, so one that is sent before
 * a listener was added is lost.
 */
import type { PluginListenerHandle } from '@capacitor/core'

import { provideNativeApp, type NativeApp } from '@/core/nativeApp'

interface Events {
  appStateChange: { isActive: boolean }
  appUrlOpen: { url: string }
  pause: void
  resume: void
}

/** Plays a native shell. Returns the function that sends its events. */
export function playNativeApp(answers: Partial<Omit<NativeApp, 'addListener'>> = {}) {
  const events = new EventTarget()
  provideNativeApp({
    getInfo: async () => ({ name: 'Palvano', id: 'palvano', build: '1', version: '1.0.0' }),
    getState: async () => ({ isActive: true }),
    getLaunchUrl: async () => undefined,
    ...answers,
    // Comes after the spread, so `answers` can replace the queries above but not this method, on
    // which the returned function depends.
    async addListener(
      name: string,
      listener: (event: never) => void,
    ): Promise<PluginListenerHandle> {
      const hear = (event: Event): void => {
        // The check narrows the type to reach `detail`. An undefined detail, as for `pause`,
        // arrives as null, the default of CustomEvent.
        if (event instanceof CustomEvent) listener(event.detail as never)
      }
      events.addEventListener(name, hear)
      return { remove: async () => events.removeEventListener(name, hear) }
    },
  })
  return <Name extends keyof Events>(name: Name, detail: Events[Name]): void => {
    events.dispatchEvent(new CustomEvent(name, { detail }))
  }
}
