/** A field of several controls may not know which of them is wrong. */
export function focusFirstFault(form: EventTarget | null): void {
  const field = form instanceof HTMLElement && form.querySelector('[data-invalid]')
  if (!field) return
  const control =
    field.querySelector<HTMLElement>('[aria-invalid="true"]') ??
    field.querySelector<HTMLElement>(':is(input, textarea, button):not(:disabled)')
  control?.focus()
  field.scrollIntoView({ block: 'nearest' }) // with what is said below it
}
