import type { Ref } from 'vue'

/**
 * An "input" listener that updates the model during IME composition. Phone keyboards compose every word,
 * and `v-model` on an element waits for the end of the word.
 */
export function reportComposedText(model: Ref<string | number | null | undefined>) {
  return ({ isComposing, target }: InputEvent) => {
    const isTextField = target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement
    if (isComposing && isTextField) model.value = target.value
  }
}
