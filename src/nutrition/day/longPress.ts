const LONG_PRESS_DELAY_MS = 400
/** A finger that moves further before the delay ends is scrolling. */
const DRAG_MOVE_TOLERANCE_PX = 10

export interface Point {
  x: number
  y: number
}

interface Steps {
  lift: (point: Point) => void
  move: (point: Point) => void
  drop: (point: Point) => void
  /** On `pointercancel`: the browser has taken over the gesture. */
  cancel: () => void
}

/** Calls the steps of a drag that begins with a long press. Returns the function that stops listening. */
export function followLongPress(press: PointerEvent, steps: Steps): () => void {
  const listening = new AbortController()
  let point: Point = press
  let isLifted = false

  const timer = setTimeout(() => {
    isLifted = true
    steps.lift(point)
  }, LONG_PRESS_DELAY_MS)

  function forget(): void {
    clearTimeout(timer)
    listening.abort()
  }

  function listen<Name extends keyof WindowEventMap>(
    name: Name,
    listener: (event: WindowEventMap[Name]) => void,
  ): void {
    window.addEventListener(name, listener, { signal: listening.signal })
  }

  const follow = (name: 'pointermove' | 'pointerup' | 'pointercancel', go: () => void) =>
    listen(name, (event) => {
      if (event.pointerId !== press.pointerId) return
      if (name !== 'pointercancel') point = event
      if (isLifted) event.preventDefault()
      go()
    })

  follow('pointermove', () => {
    if (isLifted) steps.move(point)
    else if (Math.hypot(point.x - press.x, point.y - press.y) > DRAG_MOVE_TOLERANCE_PX) forget()
  })
  follow('pointerup', () => {
    forget()
    if (isLifted) steps.drop(point)
  })
  follow('pointercancel', () => {
    forget()
    if (isLifted) steps.cancel()
  })
  listen('contextmenu', (event) => event.preventDefault())
  return forget
}
