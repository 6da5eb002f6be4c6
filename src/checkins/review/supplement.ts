import type { Ref } from 'vue'

/** What a review shows beside the check-in, and does without while it is missing. */
export interface Supplement<Data> {
  data: Readonly<Ref<Data | undefined>>
  isError: Readonly<Ref<boolean>>
  isPending: Readonly<Ref<boolean>>
}
