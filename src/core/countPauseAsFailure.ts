import { computed, type Ref } from 'vue'

interface Refreshed {
  data: Readonly<Ref<unknown>>
  isError: Readonly<Ref<boolean>>
  isPaused: Readonly<Ref<boolean>>
}

/** For `QueryView`: what is shown could not be refreshed, also when that waits for a connection. */
export const countPauseAsFailure = <Query extends Refreshed>(query: Query) => ({
  ...query,
  isError: computed(
    () => query.isError.value || (query.isPaused.value && query.data.value !== undefined),
  ),
})
