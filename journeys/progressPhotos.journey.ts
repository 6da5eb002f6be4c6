/*
 * Tests progress photos in a browser: loading them gradually, building and sharing a collage, and
 * deleting a photo as a trainer. The browser's share function is replaced before the page loads,
 * because the real one opens a system dialog that a test cannot operate. What the page produces is
 * then read from outside: requested addresses, the document title set by the replacement, and the
 * pixel size of downloaded files.
 */
import { readFile } from 'node:fs/promises'

import type { Locator, Page } from '@playwright/test'

import type { ProgressPhoto } from '@/domain/progress'

import { findClient } from './support/answers'
import { expect, test } from './support/journey'
import { openSection } from './support/progressSection'
import { Session } from './support/session'
import { signIn } from './support/signIn'
import { startTouch } from './support/touch'

/** A client who has sent photos in three poses every two weeks. */
const CLIENT = 'dmitry@palvano.test'
const TRAINER = 'trainer@palvano.test'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })

async function openPhotos(page: Page): Promise<void> {
  await signIn(page, CLIENT)
  await page.goto('/c/progress')
  await openSection(page, 'Фото')
}

async function findMiddle(frame: Locator) {
  // Scrolling comes first because `boundingBox` is measured from the viewport, and mouse and touch
  // need a point on the screen. A frame at 20, 100 that is 200 wide and 300 high gives 120, 250.
  await frame.scrollIntoViewIfNeeded()
  const { x, y, width, height } = (await frame.boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 }
  return { x: x + width / 2, y: y + height / 2 }
}

/** Reads the size from the file's header. */
async function readSize(path: string): Promise<[width: number, height: number]> {
  const picture = await readFile(path)
  // A PNG starts with 8 signature bytes, then the 4-byte length and 4-byte type of its first
  // chunk. The width therefore begins at byte 16 and the height at byte 20, both big-endian.
  return [picture.readUInt32BE(16), picture.readUInt32BE(20)]
}

test('a year of photos comes as it is looked at', async ({ page }) => {
  // Gives each photo an address of its own by adding its id. Photos that share a stored file would
  // otherwise count as one in the set below. It has to be in place before the page asks for the
  // list.
  await page.route('**/my/photos', async (route) => {
    const photos: ProgressPhoto[] = await (await route.fetch()).json()
    await route.fulfill({
      json: photos.map((photo) => ({ ...photo, url: `${photo.url}?${photo.id}` })),
    })
  })
  const fetched = new Set<string>()
  page.on('request', (request) => {
    if (request.url().includes('/_storage/')) fetched.add(request.url())
  })
  await openPhotos(page)
  const photos = page.getByRole('button', { name: /^Открыть фото/ })
  await expect.poll(() => fetched.size).toBeGreaterThan(5)
  // Lets requests still under way finish, so that the upper limit is checked against the full
  // number and not an early one.
  await page.waitForLoadState('networkidle')
  const count = await photos.count()
  expect(count).toBeGreaterThan(80)
  expect(fetched.size).toBeLessThan(30)

  await button(page, 'Сбоку').click()
  await photos.last().click()
  // The client has three poses for each date, so one pose holds a third of the photos: 81 in all
  // would show "27 / 27" for the last.
  await expect(page.getByText(`${count / 3} / ${count / 3}`)).toBeVisible()
  await expect(page.getByRole('dialog').getByRole('img', { name: 'Сбоку' })).toBeVisible()
})

test('a collage is framed, shared at the second try, and saved in both formats', async ({
  page,
  isMobile,
}) => {
  await page.addInitScript(() => {
    let tries = 0
    const share = async ({ files }: ShareData) => {
      // Sharing is allowed only shortly after a user's action. If the page spent too long
      // preparing the picture after the click, this would reject it, as a browser does.
      if (!navigator.userActivation.isActive) throw new DOMException('Late', 'NotAllowedError')
      tries += 1
      // The first try behaves as if the user had closed the share dialog. The second puts the
      // file's name in the title, where the test can read it.
      if (tries === 1) throw new DOMException('Closed', 'AbortError')
      document.title = files?.[0]?.name ?? ''
    }
    Object.assign(navigator, { share, canShare: () => true })
  })
  await openPhotos(page)
  await button(page, 'Сравнение').click()
  await button(page, 'Поделиться коллажем').click()
  await page.getByRole('combobox', { name: 'Ракурс' }).click()
  await page.getByRole('option', { name: 'Сзади' }).click()
  const preview = page.getByAltText('Превью коллажа')
  await expect(preview).toBeVisible()
  const first = await preview.getAttribute('src')

  const frame = button(page, 'Редактировать кадр После')
  const middle = await findMiddle(frame)
  // Both ways must reach the same zoom: on touch, spreading the fingers from 10 to 15 gives 15 /
  // 10 = 150%; with a mouse, three wheel notches and two key presses do. Each also shifts the
  // picture within the frame.
  if (isMobile) {
    const finger = await startTouch(page)
    await finger.pinch(middle, 10, 15)
    await finger.down(middle)
    await finger.move(middle, { x: middle.x + 30, y: middle.y + 30 })
    await finger.up()
  } else {
    await page.mouse.move(middle.x, middle.y)
    for (let notch = 0; notch < 3; notch += 1) await page.mouse.wheel(0, -100)
    await frame.press('+')
    await frame.press('+')
    await frame.press('ArrowRight')
  }
  await expect(page.getByText('150%')).toBeVisible()
  await expect(preview).not.toHaveAttribute('src', first ?? '')

  const share = button(page, 'Поделиться')
  await share.click()
  // A closed share dialog is neither a success nor a dead end: no "Готово" appears, and the button
  // works again.
  await expect(share).toBeEnabled()
  await expect(page.getByText('Готово')).toBeHidden()
  await share.click()
  await expect(page.getByText('Готово')).toBeVisible()
  await expect(page).toHaveTitle(/^palvano-collage-[\d-]{21}\.png$/)

  for (const [format, size] of [
    ['Stories 9:16', [1080, 1920]],
    ['Post 4:5', [1080, 1350]],
  ] as const) {
    await button(page, format).click()
    // Starts listening before the click, since a download that began earlier would be missed.
    const [download] = await Promise.all([
      page.waitForEvent('download'),
      button(page, 'Скачать').click(),
    ])
    expect(await readSize(await download.path())).toEqual(size)
  }
  // The zoom set at the start must survive both changes of format.
  await expect(page.getByText('150%')).toBeVisible()
})

test('a trainer deletes a photo by keyboard, and shares none without consent', async ({
  page,
  request,
}) => {
  await page.addInitScript(() => {
    Object.assign(navigator, { share: () => Promise.resolve(), canShare: () => true })
  })
  const trainer = await Session.start(request, TRAINER)
  const clientId = await findClient(trainer, { searchTerm: 'Дмитрий' })
  await signIn(page, TRAINER)
  await page.goto(`/clients/${clientId}/progress`)
  const marks = page.getByRole('button', { name: /^Удалить фото/ })
  // `count` does not wait for elements, so the first button must be there before they are counted.
  await marks.first().waitFor()
  const count = await marks.count()
  await marks.first().focus()
  // The button must be visible once it has the focus, or someone using the keyboard would not see
  // what Enter will delete.
  await expect(marks.first()).toHaveCSS('opacity', '1')
  await page.keyboard.press('Enter')
  await button(page, 'Удалить').press('Enter')
  await expect(page.getByText('Фото удалено')).toBeVisible()
  await expect(marks).toHaveCount(count - 1)

  await button(page, 'Сравнение').click()
  await button(page, 'Поделиться коллажем').click()
  // Once the preview is ready, a disabled button can be put down to the missing consent and not to
  // a collage still being drawn.
  await expect(page.getByAltText('Превью коллажа')).toBeVisible()
  await expect(button(page, 'Поделиться')).toBeDisabled()
  await page.getByRole('checkbox', { name: /^Согласие на публикацию/ }).check()
  await button(page, 'Поделиться').click()
  await expect(page.getByText('Готово')).toBeVisible()
})
