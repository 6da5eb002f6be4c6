import type { InjectionKey, Ref } from 'vue'

/**
 * Why the text in a `FormField`'s number field is refused. The message replaces the form's own one, which
 * would call the number missing.
 */
export const TYPING_FAULT: InjectionKey<Ref<string | undefined>> = Symbol('typing fault')
