import { onBeforeUnmount, onMounted, readonly, shallowRef, type Ref } from 'vue'

const dock = shallowRef<HTMLElement | null>(null)

/** Where the page on screen has a place for the timer; without one it floats. */
export const useDock = () => readonly(dock)

/** Two pages that follow each other are both there for a moment: the later one has the timer. */
export function offerDock(place: Readonly<Ref<HTMLElement | null>>): void {
  let own: HTMLElement | null = null
  onMounted(() => (dock.value = own = place.value))
  onBeforeUnmount(() => {
    if (dock.value === own) dock.value = null
  })
}
