const CONTROLS = 'a, button, input, label, select, textarea, [role]'

interface Press {
  control: Element
  name: string
}

function findPress({ target }: Event): Press | null {
  if (!(target instanceof Element)) return null
  const control = target.closest(CONTROLS) ?? target
  return { control, name: control.getAttribute('aria-label') ?? control.textContent }
}

/**
 * Ignores the second click of a double click if the first one has removed its control (a menu entry, a
 * row) and another control is now under the pointer. A control with the same name, such as "next" on the
 * following page, still gets the click.
 */
export function ignoreStrayPresses(): void {
  let last: Press | null = null
  const check = (event: MouseEvent): void => {
    const press = findPress(event)
    const isGone = last?.control.isConnected === false
    if (event.detail > 1 && isGone && press?.name !== last?.name) {
      event.preventDefault()
      event.stopImmediatePropagation()
    } else last = press
  }
  window.addEventListener('click', check, { capture: true })
}
