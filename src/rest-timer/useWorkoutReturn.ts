import { computed } from 'vue'
import { useRoute, useRouter } from 'vue-router'

import { useRestTimer } from './useRestTimer'

/** For the button on other pages that leads back to the timer's workout. */
export function useWorkoutReturn() {
  const { context, expanded } = useRestTimer()
  const route = useRoute()
  const router = useRouter()

  const canReturn = computed(() => !['', route.fullPath].includes(context.value.returnPath))

  function goBack(): void {
    expanded.value = false
    void router.push(context.value.returnPath)
  }
  return { canReturn, goBack }
}
