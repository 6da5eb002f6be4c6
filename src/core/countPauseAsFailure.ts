import { computed, type Ref } from 'vue'

interface Refreshed {
  data: Readonly<Ref<unknown>>
  isError: Readonly<Ref<boolean>>
  isPaused: Readonly<Ref<boolean>>
}

/** Makes `QueryView` show its note about old data also while a refresh waits for a connection. */
export const countPauseAsFailure = <Query extends Refreshed>(query: Query) => ({
  ...query,
  isError: computed(
    () => query.isError.value || (query.isPaused.value && query.data.value !== undefined),
  ),
})
