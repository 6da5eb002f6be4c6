import { computed, ref, watch } from 'vue'

/** A text as it was saved last, also until the program has been read again. */
export function useWrittenText(readStored: () => string | null | undefined) {
  const saved = ref<string | null>()
  watch(readStored, () => (saved.value = undefined))

  return {
    text: computed(() => (saved.value === undefined ? readStored() : saved.value)),
    setSaved: (text: string | null): void => void (saved.value = text),
  }
}
