/*
 * Checks what players and the gallery do when the address of a file changes or stops working. Each
 * test renders a component, hands it a newly signed address through rerender and sends an error to
 * the media element in place of an actual expiry. The element must keep its old address until that
 * error, then take the newest one. The last two tests separate a file that can't be shown from a
 * missing connection.
 */
import { expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page, userEvent } from 'vitest/browser'

import { clearReachable, markServerHealthy } from '@/core/connectivity'

import AudioPlayer from './AudioPlayer.vue'
import MediaGallery from './MediaGallery.vue'
import VideoPlayer from './VideoPlayer.vue'

const FILM = '/service/files/videos/squat.mp4'
const VOICE = '/service/files/audio/voice.webm'
const PICTURE = '/service/files/labels/front.png'

/**
 * The constructor both checks the element and gives the result its type, so a missing or different
 * element fails here with its selector.
 */
function find<Kind extends Element>(selector: string, kind: new () => Kind): Kind {
  const element = document.querySelector(selector)
  if (!(element instanceof kind)) throw new Error(`No ${selector}`)
  return element
}

test.each([
  ['film', VideoPlayer, FILM],
  ['recording', AudioPlayer, VOICE],
])(
  'a %s goes on while its address is signed anew, and when the old one expires',
  async (...row) => {
    const [, player, path] = row
    const { rerender } = await render(player, { props: { src: `${path}?signature=1` } })
    const element = find('video, audio', HTMLMediaElement)
    await userEvent.click(document.body) // the browser plays sounds only after a press
    await element.play()
    await expect.poll(() => element.currentTime).toBeGreaterThan(0.5)

    await rerender({ src: `${path}?signature=2` })
    // A new signature alone must not touch the element, since setting src would load the file
    // again and interrupt the playback.
    expect(element.src).toContain('signature=1')
    expect(element.currentTime).toBeGreaterThan(0.5)

    // The error makes the player load the latest address. It also has to return to the earlier
    // position and continue playing, because a load starts from the beginning.
    element.dispatchEvent(new Event('error'))
    await expect.poll(() => element.src).toContain('signature=2')
    await expect.poll(() => element.currentTime).toBeGreaterThan(0.5)
    expect(element.paused).toBe(false)

    // The same change on a paused player must keep the pause as well as the position.
    element.pause()
    element.currentTime = 2
    await rerender({ src: `${path}?signature=3` })
    element.dispatchEvent(new Event('error'))
    await expect.poll(() => element.src).toContain('signature=3')
    await expect.poll(() => element.currentTime).toBe(2)
    expect(element.paused).toBe(true)
  },
)

test('an expired photo is shown again as soon as an answer signs it anew', async () => {
  const show = (path: string) => ({ urls: [path], photoName: 'Фото' })
  const { rerender } = await render(MediaGallery, { props: show(`${PICTURE}?signature=1`) })
  await page.getByRole('button', { name: 'Открыть фото 1' }).click()
  const opened = find('[role=dialog] img', HTMLImageElement)
  await rerender(show(`${PICTURE}?signature=2`))
  expect(opened.src).toContain('signature=1')
  opened.dispatchEvent(new Event('error'))
  await expect.poll(() => opened.src).toContain('signature=2')
  // Here the order is reversed: the address with signature=2 fails while no newer one is known, so
  // the photo has to wait for the next rerender.
  opened.dispatchEvent(new Event('error'))
  await rerender(show(`${PICTURE}?signature=3`))
  await expect.poll(() => opened.src).toContain('signature=3')
  // Proves that the same image element was kept, so the checks above didn't read one that had left
  // the page.
  expect(opened.isConnected).toBe(true)
})

test('a film that the browser can’t show is offered as a file', async () => {
  // An image serves as a film that can't be played. The link must disappear again once a playable
  // address arrives.
  const { rerender } = await render(VideoPlayer, { props: { src: `${PICTURE}?signature=1` } })
  const link = page.getByRole('link', { name: 'Открыть файл' })
  await expect.element(link).toHaveAttribute('href', `${PICTURE}?signature=1`)
  await rerender({ src: FILM })
  await expect.element(link).not.toBeInTheDocument()
  expect(find('video', HTMLVideoElement).src).toContain(FILM)
})

test('a film without a connection waits for it', async () => {
  // Both are set before rendering, so the application counts as offline when the film fails. The
  // failure is then put down to the connection, and no link is offered.
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false)
  clearReachable()
  await render(VideoPlayer, { props: { src: 'http://localhost:9/film.mp4' } })
  const film = find('video', HTMLVideoElement)
  await expect.poll(() => film.error).not.toBeNull()
  await expect.element(page.getByRole('link')).not.toBeInTheDocument()
  // Watched from here on, so the one expected call is the reload after the server is reachable
  // again.
  const load = vi.spyOn(film, 'load')
  markServerHealthy()
  await expect.poll(() => load).toHaveBeenCalledOnce()
})
