import { ref, watch, type Ref } from 'vue'

/** True from the first opening on. Menus render nothing before, since most of them are never opened. */
export function useOpenedOnce({ open }: { open: Readonly<Ref<boolean>> }): Readonly<Ref<boolean>> {
  const wasOpened = ref(open.value)
  watch(open, () => (wasOpened.value = true), { once: true })
  return wasOpened
}
