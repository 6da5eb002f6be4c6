const CONTROLS = 'a, button, input, label, select, textarea, [role]'

/** On phones the second tap of a quick pair may count as a click of its own. */
const DOUBLE_TAP = { milliseconds: 300, pixels: 16 }

interface Press {
  control: Element
  name: string
  event: MouseEvent
}

function findPress(event: MouseEvent): Press | null {
  const { target } = event
  if (!(target instanceof Element)) return null
  const control = target.closest(CONTROLS) ?? target
  return { control, name: control.getAttribute('aria-label') ?? control.textContent, event }
}

function isSecondClick(event: MouseEvent, last: MouseEvent): boolean {
  if (event.detail !== 1) return event.detail > 1
  const distance = Math.hypot(event.clientX - last.clientX, event.clientY - last.clientY)
  const isSoon = event.timeStamp - last.timeStamp < DOUBLE_TAP.milliseconds
  return isSoon && distance < DOUBLE_TAP.pixels
}

/**
 * Ignores the second click of a double click if the first one has removed its control (a menu entry, a
 * row) and another control is now under the pointer. A control with the same name, such as "next" on the
 * following page, still gets the click, unless the first one has the attribute `data-removes-row`: then the
 * next row has moved up, which nobody meant.
 */
export function ignoreStrayPresses(): void {
  let last: Press | null = null
  const check = (event: MouseEvent): void => {
    const press = findPress(event)
    const isStray =
      last !== null &&
      (last.control.hasAttribute('data-removes-row')
        ? isSecondClick(event, last.event)
        : event.detail > 1 && !last.control.isConnected && press?.name !== last.name)
    if (isStray) {
      event.preventDefault()
      event.stopImmediatePropagation()
    } else last = press
  }
  window.addEventListener('click', check, { capture: true })
}
