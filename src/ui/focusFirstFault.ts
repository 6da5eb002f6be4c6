/** Focuses the first invalid control; for a group of controls marked as a whole, the group's first one. */
export function focusFirstFault(form: EventTarget | null): void {
  const field = form instanceof HTMLElement && form.querySelector('[data-invalid]')
  if (!field) return
  const control =
    field.querySelector<HTMLElement>('[aria-invalid="true"]') ??
    field.querySelector<HTMLElement>(':is(input, textarea, button):not(:disabled)')
  control?.focus()
  field.scrollIntoView({ block: 'nearest' }) // including the error message below the control
}
