import { nextTick, onMounted, watch, type Ref } from 'vue'

/** Whoever types goes on typing; a screen reader begins with the question. */
export function useStepFocus(
  form: Readonly<Ref<HTMLElement | null>>,
  step: Readonly<Ref<number>>,
): void {
  async function focusStep(): Promise<void> {
    await nextTick()
    const find = (name: string) => form.value?.querySelector<HTMLElement>(name)
    const place = find('input:not([aria-hidden]), textarea') ?? find('h2')
    place?.focus()
  }
  onMounted(focusStep)
  watch(step, focusStep)
}
