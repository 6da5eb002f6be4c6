import { nextTick, onMounted, watch, type Ref } from 'vue'

/** On each step, focuses the first text field, or the heading so that screen readers start there. */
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
