import { defineStore } from 'pinia'
import { ref } from 'vue'

import { apiClient, readJson } from '@/core/http'
import { registerIdentityBoundStore } from '@/core/identityChange'
import type { DemoSeed, DemoSeedStatus } from '@/domain/demo'

export const getDemoStatus = (): Promise<DemoSeed> => readJson(apiClient.get('trainers/me/demo'))

const DEMO_SEED_STORE_ID = 'demoSeed'
const DEMO_SEED_POLL_INTERVAL_MS = 2000
const DEMO_SEED_MAX_POLLS = 30

/** The demo client of a new trainer, whose history the server creates in the background. */
export const useDemoSeedStore = defineStore(DEMO_SEED_STORE_ID, () => {
  const status = ref<DemoSeedStatus>('Absent')
  const clientId = ref<string | null>(null)
  const isPolling = ref(false)
  const hasInitialized = ref(false)

  let interval: ReturnType<typeof setInterval> | undefined
  /** Answers of an earlier one belong to somebody else. */
  let generation = 0

  const hasEnded = (): boolean => status.value === 'Ready' || status.value === 'Failed'

  async function refresh(): Promise<DemoSeed | null> {
    const asked = generation
    try {
      const seed = await getDemoStatus()
      if (asked !== generation) return null
      status.value = seed.status
      clientId.value = seed.clientId
      hasInitialized.value = true
      return seed
    } catch (error) {
      if (asked === generation) console.warn('demoSeedStore.refresh failed', error)
      return null
    }
  }

  function stopPolling(): void {
    clearInterval(interval)
    isPolling.value = false
  }

  async function startPolling(): Promise<void> {
    if (isPolling.value) return
    isPolling.value = true
    const started = generation
    await refresh()
    if (started !== generation || !isPolling.value) return
    if (hasEnded()) return stopPolling()

    clearInterval(interval)
    let polls = 0
    interval = setInterval(async () => {
      polls += 1
      if (polls === DEMO_SEED_MAX_POLLS) clearInterval(interval)
      const isLast = polls >= DEMO_SEED_MAX_POLLS
      await refresh()
      if (started === generation && (isLast || hasEnded())) stopPolling()
    }, DEMO_SEED_POLL_INTERVAL_MS)
  }

  /** For a trainer who enters their area. */
  async function start(): Promise<void> {
    if (hasInitialized.value) return
    await refresh()
    if (status.value === 'Seeding') await startPolling()
  }

  registerIdentityBoundStore(DEMO_SEED_STORE_ID, () => {
    generation += 1
    stopPolling()
    status.value = 'Absent'
    clientId.value = null
    hasInitialized.value = false
  })

  return {
    status,
    clientId,
    isPolling,
    hasInitialized,
    start,
    refresh,
    startPolling,
    stopPolling,
  }
})
