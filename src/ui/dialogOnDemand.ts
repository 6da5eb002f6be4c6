import { defineAsyncComponent, ref, shallowRef, type Component } from 'vue'

import { showApiErrorToast } from '@/core/errorToast'

const tellNotOpened = (): void =>
  showApiErrorToast(null, 'Не удалось открыть окно. Проверьте соединение и попробуйте ещё раз.')

/** Loads a dialog's code on the first opening and keeps it loaded. */
export function useDialogOnDemand<Dialog>(load: () => Promise<{ default: Dialog }>) {
  const dialog = shallowRef<Dialog>()
  const isOpen = ref(false)

  async function open(): Promise<void> {
    try {
      dialog.value ??= (await load()).default
      isOpen.value = true
    } catch {
      tellNotOpened()
    }
  }
  return { dialog, isOpen, open }
}

/**
 * Returns an async dialog component and its `isOpen`, which is undefined until the first opening: render
 * the dialog only when it is defined. A failed load is repeated at the next opening.
 */
export function createDialogOnDemand<Dialog extends Component>(
  load: () => Promise<{ default: Dialog }>,
) {
  const isOpen = ref<boolean>()
  const dialog = defineAsyncComponent({
    loader: load,
    onError(_error, _retry, fail) {
      isOpen.value = undefined
      tellNotOpened()
      fail()
    },
  })
  return [dialog, isOpen] as const
}
