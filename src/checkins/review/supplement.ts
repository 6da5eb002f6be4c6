import type { Ref } from 'vue'

/** Additional data of a review; the check-in is shown without it while it is loading or failed. */
export interface Supplement<Data> {
  data: Readonly<Ref<Data | undefined>>
  isError: Readonly<Ref<boolean>>
  isPending: Readonly<Ref<boolean>>
}
