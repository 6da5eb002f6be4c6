import { onScopeDispose } from 'vue'

/** Tells whether the component is still there: a write that ends later may not navigate any more. */
export function useIsHere(): () => boolean {
  let isHere = true
  onScopeDispose(() => (isHere = false))
  return () => isHere
}
