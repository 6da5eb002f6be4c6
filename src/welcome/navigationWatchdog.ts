import { onScopeDispose } from 'vue'

const PATIENCE = 12_000
const LEAVING = ['pagehide', 'beforeunload'] as const

/** Notices that a navigation to the identity server has not left the page, as in some in-app browsers. */
export function useNavigationWatchdog(onStuck: () => void) {
  let timer: ReturnType<typeof setTimeout> | undefined

  function disarm(): void {
    clearTimeout(timer)
    for (const event of LEAVING) window.removeEventListener(event, disarm)
  }

  function arm(): void {
    disarm()
    for (const event of LEAVING) window.addEventListener(event, disarm)
    timer = setTimeout(() => {
      disarm()
      onStuck()
    }, PATIENCE)
  }

  onScopeDispose(disarm)
  return { arm, disarm }
}
