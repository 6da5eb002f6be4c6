import { computed } from 'vue'
import { useRoute, useRouter } from 'vue-router'

import { useRestTimer } from './useRestTimer'

/** The way back to the workout that the timer belongs to, from any other page. */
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
