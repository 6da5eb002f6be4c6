import { readonly, shallowRef } from 'vue'

import { vibrate } from '@/ui/vibrate'

import { findDifficulty } from './difficultyValues'

/** Movements below this many pixels count as a tap, since fingers tremble. */
const SLACK = 10

interface Press {
  pointerId: number
  x: number
  y: number
  /** Position and width of the scale when the press began. */
  left: number
  width: number
}

/** Chooses a value by a tap or a horizontal drag. A vertical swipe scrolls the page and changes nothing. */
export function useScaleDrag(choose: (difficulty: number) => void) {
  const draggedTo = shallowRef<number | null>(null)
  let press: Press | null = null
  /** The position of a tap whose `click` is still to come. */
  let tapped: number | null = null

  function forget(): void {
    press = null
    tapped = null
    draggedTo.value = null
  }

  const locate = ({ clientX }: PointerEvent, { left, width }: Press): number =>
    Math.min(1, Math.max(0, (clientX - left) / width))

  function dragTo(fraction: number): void {
    const last = draggedTo.value
    draggedTo.value = fraction
    if (last !== null && findDifficulty(last) !== findDifficulty(fraction)) vibrate(5)
  }

  function onPointerdown(event: PointerEvent): void {
    forget()
    if (event.button !== 0 || !(event.currentTarget instanceof Element)) return
    const { left, width } = event.currentTarget.getBoundingClientRect()
    press = { pointerId: event.pointerId, x: event.clientX, y: event.clientY, left, width }
  }

  function onPointermove(event: PointerEvent): void {
    if (press?.pointerId !== event.pointerId) return
    if (draggedTo.value === null) {
      const across = Math.abs(event.clientX - press.x)
      const down = Math.abs(event.clientY - press.y)
      if (down >= SLACK && down > across) return forget()
      if (across < SLACK || across <= 1.2 * down) return
      if (event.currentTarget instanceof Element) {
        event.currentTarget.setPointerCapture(event.pointerId)
      }
    }
    dragTo(locate(event, press))
  }

  function onPointerup(event: PointerEvent): void {
    if (press?.pointerId !== event.pointerId) return
    const isTap = Math.hypot(event.clientX - press.x, event.clientY - press.y) <= SLACK
    const place = isTap && press.width > 0 ? locate(event, press) : null
    const dragged = draggedTo.value
    forget()
    if (dragged === null) tapped = place
    else choose(findDifficulty(dragged))
  }

  /** Browsers send no `click` for a touch that only stops the scrolling page. */
  function onClick(): void {
    const chosen = tapped
    forget()
    if (chosen !== null) choose(findDifficulty(chosen))
  }

  function onPointercancel({ pointerId }: PointerEvent): void {
    if (press?.pointerId === pointerId) forget()
  }

  return {
    /** The position during a drag as a fraction of the width, else null. */
    draggedTo: readonly(draggedTo),
    listeners: {
      pointerdown: onPointerdown,
      pointermove: onPointermove,
      pointerup: onPointerup,
      pointercancel: onPointercancel,
      click: onClick,
    },
  }
}
