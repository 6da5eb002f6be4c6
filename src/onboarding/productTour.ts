import { useQueryClient } from '@tanstack/vue-query'
import { computed, nextTick, reactive, ref, watch } from 'vue'
import { useRouter } from 'vue-router'

import { showApiErrorToast } from '@/core/errorToast'
import { getIdentitySignal } from '@/core/identityChange'
import { changeAnswer } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import { withTimeout } from '@/core/timeout'
import type { TrainerProfile } from '@/domain/trainer'
import { needsTrainerConsent, useTrainerConsents } from '@/identity/consent/queries'
import { trainerProfileApi } from '@/settings/api'
import { useTrainerProfile } from '@/settings/queries'
import { useDialogArbitration } from '@/ui/dialogArbitration'
import { useSidebarCollapse } from '@/ui/sidebarCollapse'

import { hasChecklist } from './progress'

/** Milliseconds to wait for the checklist; after that the tour skips it. */
const PATIENCE = 5000

const NOT_LOADED = 'Не удалось загрузить тур. Проверьте соединение и попробуйте ещё раз.'
const NOT_MOVED = 'Тур остановлен: не удалось перейти к следующему разделу.'

// Shared by all components: there is only one tour at a time.
const phase = ref<'idle' | 'starting' | 'running'>('idle')
/** Ids of trainers who finished the tour on this page; the service may not have stored it yet. */
const completedSinceLoad = reactive(new Set<string>())

const { setTourOpen } = useDialogArbitration()
watch(phase, (now) => setTourOpen(now !== 'idle'), { flush: 'sync' })

export function useProductTour() {
  const router = useRouter()
  const queryClient = useQueryClient()
  const { holdOpen: holdSidebarOpen } = useSidebarCollapse()
  const { data: profile } = useTrainerProfile()
  const { data: consents } = useTrainerConsents(false) // only reads the cache: TrainerConsentModal loads the consents

  const isCompleted = computed(() => {
    const { id, onboardingTourCompleted } = profile.value ?? {}
    return !id || completedSinceLoad.has(id) || onboardingTourCompleted === true
  })
  const isAllowed = computed(() => !!consents.value && !needsTrainerConsent(consents.value))

  function complete(): void {
    if (!profile.value || isCompleted.value) return
    completedSinceLoad.add(profile.value.id)
    changeAnswer<TrainerProfile>(queryClient, queryKeys.trainer.profile(), (known) => ({
      ...known,
      onboardingTourCompleted: true,
    }))
    // Ignore errors: at worst the tour is offered again.
    trainerProfileApi.completeOnboardingTour().catch(() => undefined)
  }

  async function start(): Promise<void> {
    if (phase.value !== 'idle') return
    phase.value = 'starting'
    const signal = getIdentitySignal()
    let failure = NOT_LOADED
    try {
      const [{ runTour }, isChecklistShown] = await Promise.all([
        import('./tour/runTour'),
        withTimeout(hasChecklist(queryClient), PATIENCE, 'No checklist').catch(() => false),
      ])
      signal.throwIfAborted()
      failure = NOT_MOVED
      if (router.currentRoute.value.path !== '/') await router.push('/')
      if (router.currentRoute.value.path !== '/') throw new Error('The page was not left')
      phase.value = 'running'
      holdSidebarOpen(true)
      await nextTick()
      await runTour({ router, hasChecklist: isChecklistShown, signal })
      complete()
    } catch (error) {
      showApiErrorToast(error, failure)
    } finally {
      holdSidebarOpen(false)
      phase.value = 'idle'
    }
  }

  return {
    isActive: computed(() => phase.value !== 'idle'),
    /** Whether the question about the tour is shown; false once the tour runs. */
    shouldShowWelcome: computed(
      () => isAllowed.value && !isCompleted.value && phase.value !== 'running',
    ),
    start,
    skip: complete,
  }
}
