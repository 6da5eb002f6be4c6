/** A string is both value and label. */
export type TweakOption = string | { value: string; label: string }

export const listOptions = (options: TweakOption[]): { value: string; label: string }[] =>
  options.map((option) => (typeof option === 'string' ? { value: option, label: option } : option))
