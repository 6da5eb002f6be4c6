/** Runs what can wait once the browser has nothing better to do. */
export function whenIdle(action: () => void): void {
  if (window.requestIdleCallback) window.requestIdleCallback(action, { timeout: 5000 })
  else setTimeout(action, 1000)
}
