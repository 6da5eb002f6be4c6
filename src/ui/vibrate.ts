/** Vibrates if the user has interacted with the page; before that, browsers log an error. */
export function vibrate(milliseconds: number): void {
  if ('vibrate' in navigator && navigator.userActivation?.hasBeenActive) {
    navigator.vibrate(milliseconds)
  }
}
