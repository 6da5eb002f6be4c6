import type { Page } from '@playwright/test'

interface Point {
  x: number
  y: number
  /** The finger's number. */
  id?: number
}

/** Sends low-level touch events, from which the browser also creates scrolling, long presses and clicks. */
export async function startTouch(page: Page) {
  const session = await page.context().newCDPSession(page)
  const send = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: Point[]) =>
    session.send('Input.dispatchTouchEvent', { type, touchPoints })
  return {
    down: (point: Point) => send('touchStart', point),
    async move(from: Point, to: Point, steps = 10): Promise<void> {
      for (let step = 1; step <= steps; step += 1) {
        const x = from.x + ((to.x - from.x) * step) / steps
        await send('touchMove', { x, y: from.y + ((to.y - from.y) * step) / steps })
      }
    },
    up: () => send('touchEnd'),
    /** Moves two fingers from one distance to another, measured from the point between them. */
    async pinch({ x, y }: Point, from: number, to: number, steps = 10): Promise<void> {
      const spread = (distance: number) => [
        { x: x - distance, y, id: 0 },
        { x: x + distance, y, id: 1 },
      ]
      await send('touchStart', ...spread(from))
      for (let step = 1; step <= steps; step += 1) {
        await send('touchMove', ...spread(from + ((to - from) * step) / steps))
      }
      await send('touchEnd')
    },
  }
}
