import { shallowRef, watch, type Ref } from 'vue'

import {
  usePublicCapability,
  type PublicCapability,
  type PublicCapabilityKind,
} from '../publicCapability'

/** The link that was opened last. It stays on its page when its work is done. */
export function useOpenedLink(kind: PublicCapabilityKind): Readonly<Ref<PublicCapability | null>> {
  const current = usePublicCapability(kind)
  const opened = shallowRef(current.value)
  watch(current, (next) => {
    if (next) opened.value = next
  })
  return opened
}
