/*
 * Checks that pages don't reach beyond the sides of a phone's screen after it is turned and turned
 * back. `expectFitWhenTurned` brings a picture into view, swaps width and height, and waits for
 * `measureExcess` to come to 0 in both positions. The tests just choose the pages and pictures,
 * for a client and for a trainer.
 */
import type { Page } from '@playwright/test'

import { findClient } from './support/answers'
import { expect, test } from './support/journey'
import { openSection } from './support/progressSection'
import { Session } from './support/session'
import { signIn } from './support/signIn'

test.skip(({ isMobile }) => !isMobile, 'Only phones are turned')

const UPRIGHT = { width: 390, height: 844 }

/** How far the page reaches beyond the screen. */
const measureExcess = (page: Page) =>
  page.getByRole('main').evaluate(({ scrollWidth, clientWidth }) => scrollWidth - clientWidth)

/**
 * The way back needs a check of its own: a picture that grew to 844 and stayed so would exceed a
 * width of 390 by 454. Polling leaves the page time to lay itself out after a change of size.
 */
async function expectFitWhenTurned(page: Page, content: string | RegExp): Promise<void> {
  const shown = page.getByRole('main').getByRole('img', { name: content }).first()
  // Also waits for the picture to exist, as an empty page would fit in any case.
  await shown.scrollIntoViewIfNeeded()
  await page.setViewportSize({ width: UPRIGHT.height, height: UPRIGHT.width })
  await expect.poll(() => measureExcess(page), String(content)).toBe(0)
  await page.setViewportSize(UPRIGHT)
  await expect.poll(() => measureExcess(page), String(content)).toBe(0)
}

test("a client's progress fits on a phone that is turned and back", async ({ page }) => {
  await signIn(page, 'dmitry@palvano.test')
  await page.goto('/c/progress')
  await expectFitWhenTurned(page, /^График веса/)
  await openSection(page, 'Сила')
  await expectFitWhenTurned(page, /^График силы/)
  await openSection(page, 'Фото')
  // Any picture with a name will do here.
  await expectFitWhenTurned(page, /./)
})

test("a trainer's pages fit on a phone that is turned and back", async ({ page, request }) => {
  // This session is for looking up the client's id; the browser signs in separately below.
  const trainer = await Session.start(request, 'trainer@palvano.test')
  const id = await findClient(trainer, { searchTerm: 'Мельников' })
  await signIn(page, 'trainer@palvano.test')
  await page.goto(`/clients/${id}/overview`)
  await expectFitWhenTurned(page, /^График веса/)
  await page.goto(`/clients/${id}/progress`)
  await expectFitWhenTurned(page, /^График веса/)
  await page.goto('/')
  await page.getByRole('link', { name: 'Сергей Мельников' }).first().tap()
  await expectFitWhenTurned(page, 'Спереди')
})
