/*
 * Checks how sharing a file in a browser ends, by replacing the navigator's share functions and
 * recording downloads.
 */
import { expect, test, vi } from 'vitest'

import { shareFile } from './share'

const file = {
  blob: new Blob(['1']),
  filename: 'collage.png',
  mimeType: 'image/png',
  title: 'Прогресс',
}

// A null `share` stands for a browser whose `canShare` refuses the file. A cancelled share must
// not turn into a download, while another rejection must.
test.each([
  ['shared', () => Promise.resolve()],
  ['cancelled', () => Promise.reject(new DOMException('The user gave up', 'AbortError'))],
  ['cancelled', () => Promise.reject(new Error('Share canceled'))],
  ['downloaded', () => Promise.reject(new DOMException('Too late', 'NotAllowedError'))],
  ['downloaded', null],
])('a file is %s', async (outcome, share) => {
  const shared = vi.fn<(data: ShareData) => Promise<void>>(share ?? (() => Promise.resolve()))
  Object.assign(navigator, { share: shared, canShare: () => share !== null })
  const saved: string[] = []
  const press = vi.spyOn(HTMLAnchorElement.prototype, 'click')
  // The replaced click notes the file name, so no real download starts.
  press.mockImplementation(function (this: HTMLAnchorElement) {
    saved.push(this.download)
  })
  await expect(shareFile(file)).resolves.toBe(outcome)
  expect(saved).toEqual(outcome === 'downloaded' ? ['collage.png'] : [])
  if (share) expect(shared.mock.lastCall?.[0].files?.[0]).toMatchObject({ name: 'collage.png' })
})
