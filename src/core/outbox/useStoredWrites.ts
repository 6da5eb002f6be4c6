import { useIntervalFn } from '@vueuse/core'
import { defineStore } from 'pinia'
import { computed, ref, shallowRef } from 'vue'

import { onReturn } from '../visit'
import { onQueueChange } from './changes'
import { getAllOps } from './store'
import { expireStaleMediaOps, isStaleMediaOp } from './transitions'
import type { OutboxOp } from './types'

/** Writes leave one after another: several of them are read together. */
const PAUSE = 50
/** Nobody tells that a video's time is over, or that the data can't be read. */
const LOOK_INTERVAL = 60_000
/** Nor that they can be read again. */
const RETRY_INTERVAL = 3000

/** All that waits on this device, for whomever it is, as it is now, in every tab. */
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
