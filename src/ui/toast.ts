import { computed } from 'vue'
import { toast as sonner, useVueSonner, type ExternalToast, type ToastClasses } from 'vue-sonner'

type Kind = 'success' | 'info' | 'warning' | 'error'

/** Messages shown before the toaster is loaded; null afterwards. */
let waiting: (() => void)[] | null = []

export function showWaitingToasts(): void {
  waiting?.forEach((show) => show())
  waiting = null
}

/** Ids of the visible texts. Ids aren't reused, since a toast that is closing would remove a new one. */
const shownIds = new Map<string, number>()
let count = 0

/** Replaces a visible toast with the same text instead of adding a second one. */
const showAs =
  (kind: Kind) =>
  (text: string, options?: ExternalToast): void => {
    const show = (): void => {
      const id = shownIds.get(text) ?? ++count
      shownIds.set(text, id)
      const forget = (): void => void shownIds.delete(text)
      sonner[kind](text, { id, onAutoClose: forget, onDismiss: forget, ...options })
    }
    if (waiting) waiting.push(show)
    else show()
  }

export const toast = {
  success: showAs('success'),
  info: showAs('info'),
  warning: showAs('warning'),
  error: showAs('error'),
  /** Removes a message that is no longer true. */
  dismiss: (id: string): void => void sonner.dismiss(id),
  /** Removes a message by its text. */
  takeBack(text: string): void {
    const id = shownIds.get(text)
    if (id !== undefined) sonner.dismiss(id)
  },
  /** Removes success messages that would cover a newly opened element. */
  dismissSuccesses(): void {
    for (const message of sonner.getToasts()) {
      if ('type' in message && message.type === 'success') sonner.dismiss(message.id)
    }
  },
}

/** The kinds of visible toasts on which the toasts' position depends. */
export function useShownToasts() {
  const { activeToasts } = useVueSonner()
  return {
    hasAny: computed(() => activeToasts.value.length > 0),
    /** Whether a toast without a time limit is shown. */
    hasLasting: computed(() => activeToasts.value.some(({ duration }) => duration === Infinity)),
    /** Whether a toast with a button is shown, e.g. the only way to undo something. */
    hasAction: computed(() => activeToasts.value.some(({ action }) => action)),
  }
}

// The toaster's styles aren't in a cascade layer, so only important utilities override them.
// Pointer events stay on, so that toasts can be clicked while a dialog is open.
export const TOAST_CLASSES: ToastClasses = {
  toast:
    'group/toast pointer-events-auto gap-3! py-1! pr-1! pl-4! text-sm! shadow-lg! has-data-description:flex-wrap! has-data-description:gap-y-0!',
  content: 'flex-1 py-2 group-has-data-description/toast:basis-3/5',
  description: 'text-ink-soft!',
  icon: 'm-0!',
  // The button stands below the text, to which it would otherwise leave only a narrow column.
  actionButton:
    'h-11! rounded-md! px-3! text-sm! lg:h-8! group-has-data-description/toast:order-10000 group-has-data-description/toast:mr-3! group-has-data-description/toast:mb-2!',
  cancelButton: 'h-11! rounded-md! px-3! text-sm! lg:h-8!',
  closeButton:
    'static! order-last size-11! shrink-0 transform-none! border-0! bg-transparent! text-ink! lg:size-9!',
  success: '[&_[data-icon]]:text-success',
  info: '[&_[data-icon]]:text-info',
  warning: '[&_[data-icon]]:text-warning',
  error: '[&_[data-icon]]:text-error',
}
