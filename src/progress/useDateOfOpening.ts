import { ref, toValue, watch, type MaybeRefOrGetter, type Ref } from 'vue'

/** The date field of a dialog; reset to today at every opening, unlike the other fields. */
export function useDateOfOpening(
  open: Readonly<Ref<boolean>>,
  today: MaybeRefOrGetter<string>,
): Ref<string> {
  const date = ref(toValue(today))
  watch(open, (isOpen) => {
    if (isOpen) date.value = toValue(today)
  })
  return date
}
