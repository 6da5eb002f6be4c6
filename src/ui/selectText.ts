/** A number that stands ready is replaced by what is typed, without deleting it first. */
export function selectText({ target }: Event): void {
  if (target instanceof HTMLInputElement) target.select()
}

/**
 * Listeners for an area with such numbers. Its first field often has the focus before anybody presses
 * it: that press selects as well, and only the next one sets the caret.
 */
export function createNumberSelection() {
  let pressed: EventTarget | null = null
  let hasMouse = false
  return {
    focusin: selectText,
    focusout: (): void => void (pressed = null),
    pointerdown: ({ pointerType }: PointerEvent): void => void (hasMouse = pointerType === 'mouse'),
    /** People type before the browser has set the caret and anybody could select again. */
    mousedown(event: MouseEvent): void {
      const { target } = event
      const isFirst = target !== pressed && target === document.activeElement
      if (!hasMouse || !isFirst || !(target instanceof HTMLInputElement)) return
      event.preventDefault()
      target.select()
    },
    click({ target }: Event): void {
      // Fingers need the browser's own press: it opens the keyboard.
      if (!hasMouse && target !== pressed && target instanceof HTMLInputElement) {
        const { value } = target
        setTimeout(() => target.value === value && target.select()) // a busy phone may type first
      }
      pressed = target
    },
  }
}
