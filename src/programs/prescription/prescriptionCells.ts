/** A number of a prescription: in the table to be read and in the fields it has the same place. */
export interface PrescriptionCell {
  /** From 0. */
  set: number
  target: string
}

/** Where the trainer has pressed on the table; none beside the numbers. */
export function findPressedCell({ target }: Event): PrescriptionCell | undefined {
  const cell = target instanceof Element && target.closest<HTMLElement>('[data-target]')
  const row = cell && cell.closest('tr')
  return row ? { set: row.sectionRowIndex, target: cell.dataset.target ?? '' } : undefined
}

/** Sets that have no fields of their own share those of the exercise. */
export function findField(
  form: HTMLElement,
  { set, target }: PrescriptionCell,
): HTMLInputElement | null {
  const place = form.querySelectorAll('tbody tr')[set] ?? form
  return place.querySelector(`[data-target="${target}"] input`) ?? place.querySelector('input')
}
