/*
 * Opens the lightbox from a thumbnail, as a page would, and checks its size, its focus and the
 * ways to close it. A small parent component holds the state, because returning the focus needs an
 * element that had it before.
 */
import { expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page, userEvent } from 'vitest/browser'
import { defineComponent, h, ref } from 'vue'

import ImageLightbox from './ImageLightbox.vue'

const PHOTO = 'data:image/svg+xml,<svg xmlns="http://www.w3.org/2000/svg" width="90" height="90"/>'

/**
 * The parent clears `src` in the same step in which it closes the lightbox, so the component must
 * still close properly and return the focus when its image vanishes at that moment.
 */
function gallery() {
  const photo = ref('')
  const open = ref(false)
  return defineComponent(() => () => [
    h(
      'button',
      {
        onClick: () => {
          photo.value = PHOTO
          open.value = true
        },
      },
      'Фото спереди',
    ),
    h(ImageLightbox, {
      src: photo.value,
      open: open.value,
      'data-in-app-announcement': '',
      'onUpdate:open': (value: boolean) => {
        open.value = value
        photo.value = ''
      },
    }),
  ])
}

test.each([
  ['Escape', () => userEvent.keyboard('{Escape}')],
  [
    'the close button',
    () => page.getByRole('button', { name: 'Закрыть полноэкранный просмотр' }).click(),
  ],
])('the focus is back on the photo after closing with %s', async (_, close) => {
  await page.viewport(390, 844)
  await render(gallery())
  const thumbnail = page.getByRole('button', { name: 'Фото спереди' })
  await thumbnail.click()
  const stage = page.getByRole('dialog', { name: 'Просмотр изображения' })
  // The attribute was given to the component and must arrive on the dialog element itself.
  await expect.element(stage).toHaveAttribute('data-in-app-announcement')
  await expect.element(page.getByRole('button', { name: /^Закрыть/ })).toHaveFocus()
  const box = () => stage.element().getBoundingClientRect()
  // The size is polled until the dialog fills the whole viewport, since it may not do so at once.
  await vi.waitFor(() => expect(box()).toMatchObject({ width: 390, height: 844 }))

  // A click near the lower left corner must not close this lightbox; only Escape and the button
  // are tried for that.
  await stage.click({ position: { x: 30, y: 800 } })
  await expect.element(stage).toBeVisible()

  await close()
  await expect.element(stage).not.toBeInTheDocument()
  await expect.element(thumbnail).toHaveFocus()
})

// `open` alone isn't enough: an empty `src` keeps the dialog out of the page.
test('without an image there is nothing to show', async () => {
  await render(ImageLightbox, { props: { open: true, src: '' } })
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
})
