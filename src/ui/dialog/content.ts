import type { DialogContentProps, DialogContentEmits, PointerDownOutsideEvent } from 'reka-ui'
import type { HTMLAttributes } from 'vue'

export interface PanelProps extends DialogContentProps {
  class?: HTMLAttributes['class']
}

export type PanelEmits = DialogContentEmits

/** Clicks on toasts must not count as clicks outside, which close the dialog. */
export function keepOpenForToast(event: PointerDownOutsideEvent) {
  const { target } = event.detail.originalEvent
  if (target instanceof Element && target.closest('[data-sonner-toaster]')) event.preventDefault()
}
