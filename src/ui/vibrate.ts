/** Browsers complain about a vibration before the first touch of the page has ended. */
export function vibrate(milliseconds: number): void {
  if ('vibrate' in navigator && navigator.userActivation?.hasBeenActive) {
    navigator.vibrate(milliseconds)
  }
}
