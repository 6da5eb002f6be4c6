/*
 * Drives the photo viewer through keys, buttons, touches and clicks with three generated pictures.
 * The steps of the single test build on each other: each starts from the photo that the previous
 * one left. The parent controls `open`, so the viewer only asks to be closed.
 */
import { expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page, userEvent } from 'vitest/browser'

import PhotoLightbox from './PhotoLightbox.vue'

const picture = (colour: string) =>
  `data:image/svg+xml,<svg xmlns="http://www.w3.org/2000/svg" width="90" height="120"><rect width="90" height="120" fill="${colour}"/></svg>`
const photos = [
  { url: picture('red'), poseName: 'Спереди', photoDate: '2027-01-05' },
  { url: picture('green'), poseName: 'Сбоку', photoDate: '2027-01-05' },
  { url: picture('blue'), poseName: 'Сзади', photoDate: '2027-01-05' },
]

const stage = page.getByRole('dialog')
/**
 * Checks the picture and the counter together, so that neither can lag behind the other unnoticed.
 */
const expectPhoto = (name: string, position: string) =>
  Promise.all([
    expect.element(stage.getByRole('img', { name })).toBeVisible(),
    expect.element(stage.getByText(position)).toBeVisible(),
  ])

test('photos are turned by keys, buttons and swipes, and end at both ends', async () => {
  const onClose = vi.fn<(open: boolean) => void>()
  const props = { photos, initialIndex: 1, open: true, 'onUpdate:open': onClose }
  const { rerender } = await render(PhotoLightbox, { props })
  await expectPhoto('Сбоку', '2 / 3')
  // Starting from the second of three photos, the first press reaches the last and the second
  // press has no effect instead of wrapping round to the first.
  await userEvent.keyboard('{ArrowRight}{ArrowRight}')
  await expectPhoto('Сзади', '3 / 3')
  await expect.element(page.getByRole('button', { name: 'Следующее фото' })).not.toBeInTheDocument()
  await page.getByRole('button', { name: 'Предыдущее фото' }).click()
  await expectPhoto('Сбоку', '2 / 3')

  const image = stage.getByRole('img').element()
  const touch = (clientX: number) => new Touch({ identifier: 1, target: image, clientX })
  // The finger moves right from 100 to 200, which leads back to the previous photo. `touchend`
  // reports its position in `changedTouches`, since the finger no longer touches the screen.
  image.dispatchEvent(new TouchEvent('touchstart', { touches: [touch(100)], bubbles: true }))
  image.dispatchEvent(new TouchEvent('touchend', { changedTouches: [touch(200)], bubbles: true }))
  await expectPhoto('Спереди', '1 / 3')

  await rerender({ open: false })
  await userEvent.keyboard('{ArrowRight}')
  await rerender({ open: true })
  // The viewer was closed on the first photo, but reopening shows the second, the one at
  // `initialIndex`.
  await expectPhoto('Сбоку', '2 / 3')

  // A click on the photo itself keeps the viewer open; one beside it asks once to close it.
  await stage.getByRole('img').click()
  expect(onClose).not.toHaveBeenCalled()
  await stage.click({ position: { x: 60, y: 500 } })
  expect(onClose).toHaveBeenCalledExactlyOnceWith(false)
})
