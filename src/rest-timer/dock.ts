import { onBeforeUnmount, onMounted, readonly, shallowRef, type Ref } from 'vue'

const dock = shallowRef<HTMLElement | null>(null)

/** The element inside the current page that shows the timer; without one the timer floats over the page. */
export const useDock = () => readonly(dock)

/** During a page change both pages are mounted for a moment: the new page's dock wins. */
export function offerDock(place: Readonly<Ref<HTMLElement | null>>): void {
  let own: HTMLElement | null = null
  onMounted(() => (dock.value = own = place.value))
  onBeforeUnmount(() => {
    if (dock.value === own) dock.value = null
  })
}
