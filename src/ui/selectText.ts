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
  return {
    focusin: selectText,
    focusout: (): void => void (pressed = null),
    click({ target }: Event): void {
      if (target !== pressed && target instanceof HTMLInputElement) {
        const { value } = target
        // Browsers set the caret into a selection only after this. A busy phone may type first.
        setTimeout(() => target.value === value && target.select())
      }
      pressed = target
    },
  }
}
