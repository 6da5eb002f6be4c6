/** From one of an area's stops to the next, or to the one before; from elsewhere to the first. */
export function moveFocus(area: HTMLElement | null, stop: string, step: 1 | -1): void {
  const stops = [...(area?.querySelectorAll<HTMLElement>(stop) ?? [])]
  const current = stops.findIndex((element) => element === document.activeElement)
  stops[current + step]?.focus()
}
