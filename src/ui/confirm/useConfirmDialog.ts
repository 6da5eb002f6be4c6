/*
 * Turns a yes-or-no question into a promise, with one question at a time for the whole app. Asking
 * fills the shared options, opens the dialog and keeps the promise's resolver; the handlers then
 * close the dialog and call that resolver.
 */
import { onScopeDispose, readonly, ref } from 'vue'

export interface ConfirmOptions {
  title: string
  description?: string
  confirmText: string
  cancelText: string
  variant: 'default' | 'destructive'
}

type Question = Pick<ConfirmOptions, 'title'> & Partial<ConfirmOptions>

const isOpen = ref(false)
const options = ref(withDefaults({ title: '' }))
let settle: ((confirmed: boolean) => void) | undefined

function withDefaults(question: Question): ConfirmOptions {
  const {
    title,
    description,
    confirmText = 'Подтвердить',
    cancelText = 'Отмена',
    variant = 'default',
  } = question
  return { title, description, confirmText, cancelText, variant }
}

function answer(confirmed: boolean): void {
  isOpen.value = false
  // Code awaiting the promise runs only later, so a question it asks is not lost when `settle` is
  // cleared.
  settle?.(confirmed)
  settle = undefined
}

function ask(question: Question): Promise<boolean> {
  // A new question replaces an open one, which is answered with "no".
  settle?.(false)
  options.value = withDefaults(question)
  isOpen.value = true
  return new Promise((resolve) => {
    settle = resolve
  })
}

/** A question still open when its component is unmounted is answered with "no". */
export function useConfirmDialog() {
  let own: typeof settle
  // The `true` below silences Vue's warning when there is no scope, as in a call outside a
  // component.
  onScopeDispose(() => {
    // The resolver identifies the question: once it is answered or replaced the two differ, and
    // another component's question stays open.
    if (own && own === settle) answer(false)
  }, true)

  function confirm(question: Question): Promise<boolean> {
    const answered = ask(question)
    own = settle
    return answered
  }

  return {
    isOpen: readonly(isOpen),
    options: readonly(options),
    confirm,
    handleConfirm: () => answer(true),
    handleCancel: () => answer(false),
  }
}
