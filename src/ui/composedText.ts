import type { Ref } from 'vue'

/**
 * Keyboards of phones compose every word, and `v-model` on an element keeps quiet until the word
 * ends. This listener for "input" reports the letters of such a word as they come.
 */
export function reportComposedText(model: Ref<string | number | null | undefined>) {
  return ({ isComposing, target }: InputEvent) => {
    const isTextField = target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement
    if (isComposing && isTextField) model.value = target.value
  }
}
