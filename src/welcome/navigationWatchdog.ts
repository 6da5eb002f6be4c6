import { onScopeDispose } from 'vue'

const PATIENCE = 12_000

/**
 * Notices that a navigation to the identity server has not left the page: some in-app browsers block
 * it, and a server that hangs keeps it waiting. Only the end of the page tells that it has begun.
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
