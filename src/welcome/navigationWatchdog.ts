import { onScopeDispose } from 'vue'

const PATIENCE = 12_000

/**
 * Calls `onStuck` if the page is still there some time after a navigation to the identity server: some
 * in-app browsers block it, and the server may hang.
 */
export function useNavigationWatchdog(onStuck: () => void) {
  let timer: ReturnType<typeof setTimeout> | undefined

  function disarm(): void {
    clearTimeout(timer)
    window.removeEventListener('pagehide', disarm)
  }

  function arm(): void {
    disarm()
    window.addEventListener('pagehide', disarm)
    timer = setTimeout(() => {
      disarm()
      onStuck()
    }, PATIENCE)
  }

  onScopeDispose(disarm)
  return { arm, disarm }
}
