/*
 * Runs the photo gallery and the photo comparison in a real browser and checks them through roles,
 * labels and texts. Small helpers create photos, find controls and mount a component. Each
 * mounting gets its own query client, so cached answers don't pass from one test to another. The
 * sharing test also replaces the browser's sharing and fetching with its own functions.
 */
import { VueQueryPlugin } from '@tanstack/vue-query'
import { beforeEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page, userEvent } from 'vitest/browser'
import type { Component } from 'vue'

import { createAppQueryClient } from '@/core/queryClient'
import type { ProgressPhoto } from '@/domain/progress'
import { startFakeService } from '@/testing/fakeService'
import { ConfirmDialog } from '@/ui/confirm'

import PhotoComparison from './PhotoComparison.vue'
import PhotoGallery from './PhotoGallery.vue'

const POSES = ['Спереди', 'Сбоку', 'Сзади']
/**
 * A data URL, so the images need no server.
 */
const PICTURE = 'data:image/gif;base64,R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7'

/**
 * The id joins date and pose, so a test can take only one photo per pose and day without repeating
 * an id. The gallery test expects such an id in the deletion.
 */
const takePhoto = (photoDate: string, poseId = 1, url = ''): ProgressPhoto => ({
  id: `${photoDate}:${poseId}`,
  url,
  poseId,
  poseName: POSES[poseId - 1] ?? '',
  photoDate,
})

const button = (name: string | RegExp) => page.getByRole('button', { name })
const date = (side: string) => page.getByRole('combobox', { name: side, exact: true })

async function choose(side: string, name: string): Promise<void> {
  await date(side).click()
  await page.getByRole('option', { name }).click()
}

const open = (component: Component, props: object) =>
  render(component, {
    props,
    global: { plugins: [[VueQueryPlugin, { queryClient: createAppQueryClient() }]] },
  })

// The size of a phone. The number of photos in sight depends on it, and so do the limits in the
// gallery test.
beforeEach(() => page.viewport(390, 844))

test('a gallery fetches the photos in sight, and deletes what is confirmed', async () => {
  await startFakeService(() => POSES.map((name, index) => ({ id: index + 1, name })))
  const dates = Array.from(
    { length: 28 },
    (_, day) => `2024-01-${String(day + 1).padStart(2, '0')}`,
  )
  // 56 photos: two poses on each of 28 days. The third pose has none, so choosing it at the end
  // must show the empty message.
  const photos = dates.flatMap((day) => [1, 2].map((poseId) => takePhoto(day, poseId, PICTURE)))
  const onDelete = vi.fn<(id: string) => void>()
  await render(ConfirmDialog)
  await open(PhotoGallery, { photos, onDelete })
  await expect.element(page.getByRole('heading').first()).toHaveTextContent('28 янв. 2024 г.')
  const images = page.getByRole('img')
  await expect.poll(() => images.elements().length).toBe(photos.length)
  // All 56 image elements exist from the start, but only those near the visible area have a `src`.
  // The limits of 5 and 25 are loose, since the exact number depends on the layout.
  const fetched = () => images.elements().filter((image) => image.hasAttribute('src')).length
  await expect.poll(fetched).toBeGreaterThan(5)
  expect(fetched()).toBeLessThan(25)

  // The cancelled round comes first and expects no call; the confirmed one must then add exactly
  // one, for pose 2 of the newest day.
  for (const [answer, deleted] of [
    ['Отмена', []],
    ['Удалить', [['2024-01-28:2']]],
  ] as const) {
    await button('Удалить фото: Сбоку, 28 янв. 2024 г.').click()
    await page.getByRole('alertdialog').getByRole('button', { name: answer }).click()
    await expect.poll(() => onDelete.mock.calls).toEqual(deleted)
  }
  await button('Сзади').click()
  await expect.element(page.getByText('Нет фото')).toBeVisible()
})

test('chosen dates stay when the photos are read again', async () => {
  // Pose 2 exists only on 1 February, so its name on the page tells whether that date is being
  // compared.
  const photos = [
    takePhoto('2024-03-01'),
    takePhoto('2024-02-01', 2),
    takePhoto('2024-02-01'),
    takePhoto('2024-01-01'),
  ]
  const { rerender } = await open(PhotoComparison, { photos })
  await expect.element(date('До')).toHaveTextContent('1 янв.')
  await expect.element(date('После')).toHaveTextContent('1 мар.')
  await expect.element(page.getByText('Сбоку')).not.toBeInTheDocument()

  await choose('После', '1 февр.')
  await expect.element(page.getByText('Сбоку')).toBeVisible()
  // Pose 2 has no photo on 1 January, so its left side stays empty.
  await expect.element(page.getByText('Нет фото')).toBeVisible()
  // Photos are added at both ends. The untouched side moves to the new first date, while the
  // chosen one stays, although 1 April is now the last.
  await rerender({ photos: [takePhoto('2024-04-01'), ...photos, takePhoto('2023-12-01')] })
  await expect.element(date('До')).toHaveTextContent('1 дек. 2023')
  await expect.element(date('После')).toHaveTextContent('1 февр.')
  await rerender({ photos: photos.slice(0, 1) })
  await expect.element(page.getByText('Загрузите фото за разные даты для сравнения')).toBeVisible()
  // Two dates, but with different poses: 1 March has pose 1 and 1 February pose 2. No pose has the
  // two dates that a collage needs.
  await rerender({ photos: photos.slice(0, 2) })
  await expect.element(button('Поделиться коллажем')).toBeDisabled()
})

test('a trainer shares the very picture on show, with the consent of the client', async () => {
  const canvas = new OffscreenCanvas(300, 400)
  canvas.getContext('2d')?.fillRect(0, 0, 150, 400)
  const photo = await canvas.convertToBlob({ type: 'image/jpeg' })
  const shared = vi.fn<(data: ShareData) => Promise<void>>(() => Promise.resolve())
  Object.assign(navigator, { share: shared, canShare: () => true })
  // Read at each fetch, so the first attempt fails and the repeated one succeeds without a new
  // stub.
  let isReachable = false
  vi.stubGlobal('fetch', async () =>
    isReachable ? new Response(photo) : Promise.reject(new Error()),
  )

  await open(PhotoComparison, { photos: [takePhoto('2024-01-01'), takePhoto('2024-03-01')] })
  await button('Поделиться коллажем').click()
  await expect.element(page.getByText('Не удалось загрузить фото')).toBeVisible()
  isReachable = true
  await button('Повторить').click()
  const preview = page.getByAltText('Превью коллажа')
  await expect.element(preview).toBeVisible()

  await button('Редактировать кадр После').click()
  // Three zoom steps lead from 100% to the 130% expected below.
  await userEvent.keyboard('+++{ArrowLeft}')
  await expect.element(page.getByText('130%')).toBeVisible()
  // Sharing stays disabled until the checkbox for the consent is ticked.
  await expect.element(button('Поделиться')).toBeDisabled()
  await page.getByRole('checkbox').click()
  await button('Поделиться').click()
  await expect.poll(() => shared.mock.calls.length).toBe(1)
  const [file] = shared.mock.lastCall?.[0].files ?? []
  expect(file?.name).toBe('palvano-collage-2024-01-01-2024-03-01.png')
  // The real fetch has to be back before the preview is read; the stub would answer with the
  // source photo.
  vi.unstubAllGlobals()
  const shown = await fetch(preview.element().getAttribute('src') ?? '')
  // Compared byte by byte: the shared file has to be the picture on show, not merely a similar
  // one.
  expect(new Uint8Array((await file?.arrayBuffer()) ?? [])).toEqual(
    new Uint8Array(await shown.arrayBuffer()),
  )

  await button('Отмена').click()
  await button('Поделиться коллажем').click()
  // After cancelling, the zoom starts afresh, but the consent is remembered.
  await expect.element(page.getByText('100%')).toBeVisible()
  await expect.element(page.getByRole('checkbox')).toBeChecked()
})
