import { computed, type ComputedRef, type Ref } from 'vue'

interface Query {
  data: Readonly<Ref<unknown>>
  isError: Readonly<Ref<boolean>>
  errorUpdateCount: Readonly<Ref<number>>
  /** Waits for a connection. */
  isPaused: Readonly<Ref<boolean>>
}

/** While a failed answer is asked for again, the failure stays on screen with its button. */
export function describeLoading({ data, isError, errorUpdateCount, isPaused }: Query): {
  isFirstLoad: ComputedRef<boolean>
  hasFailed: ComputedRef<boolean>
} {
  const isMissing = computed(() => isPaused.value || errorUpdateCount.value > 0)
  return {
    isFirstLoad: computed(() => !data.value && !isMissing.value),
    hasFailed: computed(() => (data.value ? isError.value : isMissing.value)),
  }
}
