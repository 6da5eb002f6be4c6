import { hasUnsafeWork } from './unsafeWork'

const OPEN_DIALOG = '[role="dialog"]:not([aria-hidden="true"]), dialog[open]'

export const hasOpenDialog = (page: ParentNode = document): boolean =>
  page.querySelector(OPEN_DIALOG) !== null

/**
 * Whether a reload loses nothing. A field's value alone doesn't show whether it is saved: components
 * register unsaved input by `registerUnsafeWork`.
 */
export function canAutoReload(page: ParentNode = document): boolean {
  return !hasUnsafeWork() && !hasOpenDialog(page)
}
