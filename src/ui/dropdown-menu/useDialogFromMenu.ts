/**
 * For menu entries that open a dialog: it opens after the menu has returned the focus to its button, so
 * that the dialog can return it there too. Use `@select="openAfter(ask)"` on the entry and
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
