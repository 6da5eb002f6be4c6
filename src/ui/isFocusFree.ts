/** Whether nothing usable has the focus. Some browsers leave it on an element that was disabled. */
export function isFocusFree(): boolean {
  const { activeElement } = document
  return !activeElement || activeElement.matches('body, :disabled')
}
