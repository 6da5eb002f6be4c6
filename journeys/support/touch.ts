import type { Page } from '@playwright/test'

interface Point {
  x: number
  y: number
}

/** A finger that the browser takes for a real one: it scrolls, presses long, and clicks. */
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
  }
}
