/** Reports all moves until the release, also outside of the pressed element. */
export function followPointer(move: (event: PointerEvent) => void, end?: () => void): void {
  const gesture = new AbortController()
  const finish = (): void => {
    gesture.abort()
    end?.()
  }
  addEventListener('pointermove', move, { signal: gesture.signal })
  addEventListener('pointerup', finish, { signal: gesture.signal })
  addEventListener('pointercancel', finish, { signal: gesture.signal })
  // Prevents the browser from dragging a picture under the pointer.
  addEventListener('dragstart', (event) => event.preventDefault(), { signal: gesture.signal })
}
