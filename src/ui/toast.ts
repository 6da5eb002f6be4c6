import { computed } from 'vue'
import { toast as sonner, useVueSonner, type ExternalToast, type ToastClasses } from 'vue-sonner'

type Kind = 'success' | 'info' | 'warning' | 'error'

/** The toaster comes a little after the first page, which may have something to say at once. */
let waiting: (() => void)[] | null = []

export function showWaitingToasts(): void {
  waiting?.forEach((show) => show())
  waiting = null
}

/** The ids of the texts on the screen. What is on its way out takes a new message of its id along. */
const shownIds = new Map<string, number>()
let count = 0

/** A text that is still on the screen is shown anew, not a second time below itself. */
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
  /** Takes back what is no longer true. */
  dismiss: (id: string): void => void sonner.dismiss(id),
  /** The same by its text. */
  takeBack(text: string): void {
    const id = shownIds.get(text)
    if (id !== undefined) sonner.dismiss(id)
  },
  /** For what opens where they stand: good news must not be in the way of whoever goes on. */
  dismissSuccesses(): void {
    for (const message of sonner.getToasts()) {
      if ('type' in message && message.type === 'success') sonner.dismiss(message.id)
    }
  },
}

/** What is on the screen, as far as the place of messages depends on it. */
export function useShownToasts() {
  const { activeToasts } = useVueSonner()
  return {
    hasAny: computed(() => activeToasts.value.length > 0),
    /** One that only the user takes away. */
    hasLasting: computed(() => activeToasts.value.some(({ duration }) => duration === Infinity)),
    /** One with a button, such as the only way to undo something. */
    hasAction: computed(() => activeToasts.value.some(({ action }) => action)),
  }
}

// The toaster's own styles lie outside the layers, so only important utilities win over them.
// Pointer events: a message can be pressed while a dialog has the rest of the page switched off.
export const TOAST_CLASSES: ToastClasses = {
  toast:
    'group/toast pointer-events-auto gap-3! py-1! pr-1! pl-4! text-sm! shadow-lg! has-data-description:flex-wrap! has-data-description:gap-y-0!',
  content: 'flex-1 py-2 group-has-data-description/toast:basis-3/5',
  description: 'text-ink-soft!',
  icon: 'm-0!',
  // Beside a long text it would leave that a narrow column.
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
