export const TOUR_MASCOT_NAMES = [
  'flexing',
  'kettlebell',
  'confident',
  'press',
  'bicep',
  'bench',
  'chill',
  'deadlift',
  'side',
  'pixel',
]

/** Shows the mascot in a step's popover, in another pose for each step. */
export function attachTourMascot(popover: HTMLElement, step: number): void {
  popover.querySelector('.tour-mascot')?.remove()
  const mascot = new Image()
  mascot.className = 'tour-mascot'
  mascot.alt = ''
  mascot.draggable = false
  mascot.src = `/mascots/${TOUR_MASCOT_NAMES[step % TOUR_MASCOT_NAMES.length]}.png`
  popover.prepend(mascot)
}
