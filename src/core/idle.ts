/** `requestIdleCallback`, with a timer for Safari, which lacks it. */
export function whenIdle(action: () => void): void {
  if (window.requestIdleCallback) window.requestIdleCallback(action, { timeout: 5000 })
  else setTimeout(action, 1000)
}
