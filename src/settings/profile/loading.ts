import { computed, type ComputedRef, type Ref } from 'vue'

interface Query {
  data: Readonly<Ref<unknown>>
  isError: Readonly<Ref<boolean>>
  errorUpdateCount: Readonly<Ref<number>>
}

/** While a failed answer is asked for again, the failure stays on screen with its button. */
export function describeLoading({ data, isError, errorUpdateCount }: Query): {
  isFirstLoad: ComputedRef<boolean>
  hasFailed: ComputedRef<boolean>
} {
  return {
    isFirstLoad: computed(() => !data.value && errorUpdateCount.value === 0),
    hasFailed: computed(() => (data.value ? isError.value : errorUpdateCount.value > 0)),
  }
}
