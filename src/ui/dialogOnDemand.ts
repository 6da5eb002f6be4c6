import { ref, shallowRef } from 'vue'

import { toast } from './toast'

export const tellNotOpened = (): void =>
  toast.error('Не удалось открыть окно', {
    description: 'Проверьте соединение и попробуйте ещё раз.',
  })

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
