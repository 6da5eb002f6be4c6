/** Selects the field's text, so that typing replaces it. */
export function selectText({ target }: Event): void {
  if (target instanceof HTMLInputElement) target.select()
}

/**
 * Listeners for an area with prefilled number fields. The first press on a field selects its text, even if
 * the field had the focus already; the second one sets the caret.
 */
export function createNumberSelection() {
  let pressed: EventTarget | null = null
  let hasMouse = false
  return {
    focusin: selectText,
    focusout: (): void => void (pressed = null),
    pointerdown: ({ pointerType }: PointerEvent): void => void (hasMouse = pointerType === 'mouse'),
    /** Selects on mousedown, since the user may already be typing when `click` comes. */
    mousedown(event: MouseEvent): void {
      const { target } = event
      const isFirst = target !== pressed && target === document.activeElement
      if (!hasMouse || !isFirst || !(target instanceof HTMLInputElement)) return
      event.preventDefault()
      target.select()
    },
    click({ target }: Event): void {
      // For touch the browser's default action is needed, since it opens the keyboard.
      if (!hasMouse && target !== pressed && target instanceof HTMLInputElement) {
        const { value } = target
        setTimeout(() => target.value === value && target.select()) // not if something was typed already
      }
      pressed = target
    },
  }
}
