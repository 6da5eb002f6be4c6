const CONTROLS = 'a, button, input, label, select, textarea, [role]'

const findControl = ({ target }: Event): Node | null =>
  target instanceof Element ? (target.closest(CONTROLS) ?? target) : null

/**
 * The second press of a double click is meant for what the first has already put away, such as a menu
 * or a row of a list. It must not do what stands in that place now.
 */
export function ignoreStrayPresses(): void {
  let pressed: Node | null = null
  const check = (event: MouseEvent): void => {
    if (event.detail < 2) pressed = findControl(event)
    else if (pressed?.isConnected === false) {
      event.preventDefault()
      event.stopImmediatePropagation()
    }
  }
  window.addEventListener('click', check, { capture: true })
}
