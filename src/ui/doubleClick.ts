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
 * The second press of a double click is meant for what the first has already put away, such as a menu
 * or a row of a list. It must not do what stands in that place now, unless that is the same thing made
 * anew, such as "next" on each page of a series.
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
