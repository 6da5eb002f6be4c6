import { ref } from 'vue'

import { deviceValues } from '@/core/webStorage'

export const RECORD_KEY = 'palvano-rest-timer-authz-v2'
export const OWNER_KEY = 'palvano-rest-timer-owner-authz-v2'

/** The timer's code is loaded once this is true: pages without a timer do without it. */
export const isRestTimerWanted = ref(false)

/** The workout page to which the visible timer has a button; else empty. */
export const shownReturnPath = ref('')

export const hasStoredRestTimer = (): boolean => deviceValues.read(RECORD_KEY) !== null

/** False on devices that never had a timer: a sign-out needn't load the timer's code. */
export const hasRestTimerOwner = (): boolean => deviceValues.read(OWNER_KEY) !== null
