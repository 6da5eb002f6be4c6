import { hasUnsafeWork } from './unsafeWork'

const OPEN_DIALOG = '[role="dialog"]:not([aria-hidden="true"]), dialog[open]'

export const hasOpenDialog = (page: ParentNode = document): boolean =>
  page.querySelector(OPEN_DIALOG) !== null

/**
 * Whether a reload would take nothing from the user. Fields can't tell whether what stands in them was
 * typed or is saved already: whoever owns one registers what is unsaved.
 */
export function canAutoReload(page: ParentNode = document): boolean {
  return !hasUnsafeWork() && !hasOpenDialog(page)
}
