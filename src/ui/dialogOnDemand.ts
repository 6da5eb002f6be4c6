import { defineAsyncComponent, ref, shallowRef, type Component } from 'vue'

import { showApiErrorToast } from '@/core/errorToast'

const tellNotOpened = (): void =>
  showApiErrorToast(null, 'Не удалось открыть окно. Проверьте соединение и попробуйте ещё раз.')

/** A dialog whose code is fetched when it is first opened. From then on it stays. */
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
 * A dialog that is fetched and made when it is first opened, and whether it is open: undefined before
 * that. What failed to come is asked for again with the next press.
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
