import { ref, shallowRef } from 'vue'

/** The one menu of a list: one for each client would take longer to set up than all their rows. */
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
