/*
 * Measures the longest task while a client opens a collage of two photos and then moves one photo
 * in its frame. The move is made in the editor that the first measurement leaves open, so their
 * order matters.
 */
import type { BrowserContext } from '@playwright/test'

import { findLongTask } from './longTask'
import type { Measurement } from './outbox'

/** The context must be signed in as a client with 11-megapixel photos of two dates. */
export async function measureCollage(
  context: BrowserContext,
  origin: string,
): Promise<Measurement[]> {
  const page = await context.newPage()
  await page.goto(`${origin}/c/progress`)
  await page.getByRole('button', { name: 'Фото', exact: true }).click()
  await page.getByRole('button', { name: 'Сравнение' }).click()
  await page.waitForLoadState('networkidle')
  const preview = page.getByAltText('Превью коллажа')
  const opening = await findLongTask(page, async () => {
    await page.getByRole('button', { name: 'Поделиться коллажем' }).click()
    await preview.waitFor()
  })
  const frame = page.getByRole('button', { name: 'Редактировать кадр До' })
  const { x, y } = (await frame.boundingBox()) ?? { x: 0, y: 0 }
  const moving = await findLongTask(page, async () => {
    // Presses 40 px inside the frame's corner and drags 60 px right and 100 px down. The 60 steps
    // give the page a stream of moves to handle, as a hand would, instead of one jump.
    await page.mouse.move(x + 40, y + 40)
    await page.mouse.down()
    await page.mouse.move(x + 100, y + 140, { steps: 60 })
    await page.mouse.up()
    await preview.waitFor()
  })
  return [
    { name: 'opening a collage of 11 megapixel photos: long task, ms', value: opening },
    { name: 'moving a photo of the collage: long task, ms', value: moving },
  ]
}
