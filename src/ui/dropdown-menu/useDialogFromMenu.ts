/**
 * For entries that open a dialog or ask a question. That begins once the menu has given the focus back
 * to its button, which is then where the dialog returns it: `@select="openAfter(ask)"` on the entry,
 * `@close-auto-focus="finish"` on the menu's content.
 */
export function useDialogFromMenu() {
  let openDialog: (() => unknown) | undefined

  function finish(event: Event): void {
    if (!openDialog || !(event.target instanceof Element)) return
    event.preventDefault()
    const buttonId = event.target.querySelector('[role="menu"]')?.getAttribute('aria-labelledby')
    if (buttonId) document.getElementById(buttonId)?.focus()
    openDialog()
    openDialog = undefined
  }

  return {
    openAfter(open: () => unknown): void {
      openDialog = open
    },
    finish,
  }
}
