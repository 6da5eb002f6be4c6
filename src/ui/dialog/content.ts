import type { DialogContentProps, DialogContentEmits, PointerDownOutsideEvent } from 'reka-ui'
import type { HTMLAttributes } from 'vue'

export interface PanelProps extends DialogContentProps {
  class?: HTMLAttributes['class']
}

export type PanelEmits = DialogContentEmits

/** A message about the dialog's own work can be pressed away without losing the dialog. */
export function keepOpenForToast(event: PointerDownOutsideEvent) {
  const { target } = event.detail.originalEvent
  if (target instanceof Element && target.closest('[data-sonner-toaster]')) event.preventDefault()
}
