/** A number that stands ready is replaced by what is typed, without deleting it first. */
export function selectText({ target }: Event): void {
  if (target instanceof HTMLInputElement) target.select()
}
