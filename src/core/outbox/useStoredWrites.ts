import { useIntervalFn } from '@vueuse/core'
import { defineStore } from 'pinia'
import { computed, ref, shallowRef } from 'vue'

import { onReturn } from '../visit'
import { onQueueChange } from './changes'
import { getAllOps } from './store'
import { expireStaleMediaOps, isStaleMediaOp } from './transitions'
import type { OutboxOp } from './types'

/** Milliseconds between reads, since writes are often delivered in quick succession. */
const PAUSE = 50
/** Expired files and an unreadable database cause no event, so they are checked regularly. */
const LOOK_INTERVAL = 60_000
/** Milliseconds between attempts to read while the database is unreadable. */
const RETRY_INTERVAL = 3000

/** All unsent writes of all people on this device, kept up to date across tabs. */
export const useStoredWrites = defineStore('storedWrites', () => {
  const writes = shallowRef<readonly OutboxOp[]>([])
  const isUnreadable = ref(false)
  let isFollowing = false
  let hasChanged = false

  async function refresh(): Promise<void> {
    try {
      const now = Date.now()
      writes.value = await getAllOps()
      if (writes.value.some((op) => isStaleMediaOp(op, now))) await expireStaleMediaOps()
      isUnreadable.value = false
    } catch {
      isUnreadable.value = true // the store has logged it; what was read last stays
    }
  }

  async function follow(): Promise<void> {
    hasChanged = true
    if (isFollowing) return
    isFollowing = true
    while (hasChanged) {
      hasChanged = false
      // eslint-disable-next-line no-await-in-loop -- one after another on purpose
      await refresh()
      // eslint-disable-next-line no-await-in-loop
      await new Promise((resolve) => setTimeout(resolve, PAUSE))
    }
    isFollowing = false
  }

  onQueueChange(() => void follow())
  onReturn(() => void follow())
  useIntervalFn(
    refresh,
    computed(() => (isUnreadable.value ? RETRY_INTERVAL : LOOK_INTERVAL)),
  )
  void follow()
  return { writes, isUnreadable, refresh }
})
