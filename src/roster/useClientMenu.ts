import { ref, shallowRef } from 'vue'

/** One menu shared by all rows: a menu per client would take longer to render than the rows. */
export function useClientMenu() {
  const isOpen = ref(false)
  const clientId = ref<string>()
  const button = shallowRef<HTMLElement>()

  return {
    isOpen,
    clientId,
    button,
    open(id: string, { currentTarget }: Event): void {
      if (!(currentTarget instanceof HTMLElement)) return
      button.value = currentTarget
      clientId.value = id
      isOpen.value = true
    },
  }
}

export type ClientMenu = ReturnType<typeof useClientMenu>
