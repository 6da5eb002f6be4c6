import { ref } from 'vue'

import { deviceValues } from '@/core/webStorage'

/** Holds the account's one timer for all tabs. */
export const RECORD_KEY = 'palvano-rest-timer-authz-v2'
export const OWNER_KEY = 'palvano-rest-timer-owner-authz-v2'

/** Where there is no timer and nobody can start one, none of its code is loaded. */
export const isRestTimerWanted = ref(false)

/** The address to which the timer on screen leads back; empty without one. */
export const shownReturnPath = ref('')

export const hasStoredRestTimer = (): boolean => deviceValues.read(RECORD_KEY) !== null

/** On a device that never had a timer there is none to end. */
export const hasRestTimerOwner = (): boolean => deviceValues.read(OWNER_KEY) !== null
