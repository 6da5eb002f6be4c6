/*
 * Keeps the timer's settings in a reactive `settings` and in the device's storage. A change is
 * applied here and stored; other tabs then take it over through their `storage` event, which the
 * changing tab itself doesn't get.
 */
import { ref } from 'vue'

import { parseRecord } from '@/core/isRecord'
import { deviceValues } from '@/core/webStorage'

const KEY = 'palvano-rest-timer-settings-v2'

/** Settings of the rest timer, stored per device, not per person. */
export interface RestTimerSettings {
  soundEnabled: boolean
  wakeLockEnabled: boolean
  signalHintDismissed: boolean
}

function read(): RestTimerSettings {
  const kept = parseRecord(deviceValues.read(KEY))
  return {
    soundEnabled: kept?.soundEnabled !== false,
    wakeLockEnabled: kept?.wakeLockEnabled !== false,
    signalHintDismissed: kept?.signalHintDismissed === true,
  }
}

export const settings = ref(read())

export function changeTimerSettings(changes: Partial<RestTimerSettings>): void {
  // Reads the storage again rather than `settings.value`, so that a change by another tab whose
  // event hasn't arrived yet isn't overwritten.
  settings.value = { ...read(), ...changes }
  deviceValues.write(KEY, JSON.stringify(settings.value))
}

window.addEventListener('storage', ({ key }) => {
  if (key === KEY) settings.value = read()
})
