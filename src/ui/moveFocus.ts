/** Moves the focus to the next or previous match of `stop`. If none has the focus, 1 leads to the first. */
export function moveFocus(area: HTMLElement | null, stop: string, step: 1 | -1): void {
  const stops = [...(area?.querySelectorAll<HTMLElement>(stop) ?? [])]
  const current = stops.findIndex((element) => element === document.activeElement)
  stops[current + step]?.focus()
}
