import { ref, watch, type Ref } from 'vue'

/** Most menus of a page are never opened: until then, each costs it next to nothing. */
export function useOpenedOnce({ open }: { open: Readonly<Ref<boolean>> }): Readonly<Ref<boolean>> {
  const wasOpened = ref(open.value)
  watch(open, () => (wasOpened.value = true), { once: true })
  return wasOpened
}
