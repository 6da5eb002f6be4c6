/** Calls back for every move until the button or finger is lifted, wherever the pointer goes. */
export function followPointer(move: (event: PointerEvent) => void, end?: () => void): void {
  const gesture = new AbortController()
  const finish = (): void => {
    gesture.abort()
    end?.()
  }
  addEventListener('pointermove', move, { signal: gesture.signal })
  addEventListener('pointerup', finish, { signal: gesture.signal })
  addEventListener('pointercancel', finish, { signal: gesture.signal })
  // A picture that what was pressed has uncovered would be dragged instead.
  addEventListener('dragstart', (event) => event.preventDefault(), { signal: gesture.signal })
}
