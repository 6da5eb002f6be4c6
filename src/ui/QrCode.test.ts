/*
 * Changes the props right after the first render and checks, through a spy on the drawing library,
 * that only the latest value is drawn.
 */
import { toCanvas } from 'qrcode'
import { expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'

import QrCode from './QrCode.vue'

// `spy: true` keeps the real drawing code and merely records its calls.
vi.mock('qrcode', { spy: true })

test('a code whose value changes while the library loads draws the new value only', async () => {
  const { getByRole, rerender } = await render(QrCode, {
    props: { value: 'https://a.test', size: 200 },
  })
  await rerender({ value: 'https://b.test', size: 120 })
  const canvas = getByRole('img', { name: 'QR-код' }).element()
  await vi.waitFor(() => expect(toCanvas).toHaveBeenCalled())
  await rerender({ size: 240 })
  expect(toCanvas).toHaveBeenCalledExactlyOnceWith(
    canvas,
    'https://b.test',
    expect.objectContaining({ width: 120, margin: 2 }),
  )
})
