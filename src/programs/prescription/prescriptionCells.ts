/** The position of a number, the same in the read-only table and in the fields. */
export interface PrescriptionCell {
  /** The set's index, starting at 0. */
  set: number
  target: string
}

/** The pressed number of the read-only table, if any. */
export function findPressedCell({ target }: Event): PrescriptionCell | undefined {
  const cell = target instanceof Element && target.closest<HTMLElement>('[data-target]')
  const row = cell && cell.closest('tr')
  return row ? { set: row.sectionRowIndex, target: cell.dataset.target ?? '' } : undefined
}

/** Falls back to the exercise's common fields if the set has none. */
export function findField(
  form: HTMLElement,
  { set, target }: PrescriptionCell,
): HTMLInputElement | null {
  const place = form.querySelectorAll('tbody tr')[set] ?? form
  return place.querySelector(`[data-target="${target}"] input`) ?? place.querySelector('input')
}
