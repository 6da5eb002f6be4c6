/*
 * Tests the progress page's charts and its recovery from failed requests, on phones and on
 * desktops. Both tests sign in as the same client and switch sections through `openSection`. The
 * first moves a finger or the mouse along each chart and expects a value to show and to go away
 * again; the second sets its faults before signing in, then retries the failed parts one at a
 * time.
 */
import type { Locator, Page } from '@playwright/test'

import { expect, test } from './support/journey'
import { signIn } from './support/signIn'
import { startTouch } from './support/touch'

const CLIENT = 'client@palvano.test'

async function openSection(page: Page, name: string, isMobile: boolean): Promise<void> {
  // Desktops have a button for each section, whereas phones offer them in a list that must be
  // opened first.
  if (!isMobile) return page.getByRole('button', { name, exact: true }).click()
  await page.getByRole('combobox', { name: 'Раздел прогресса' }).tap()
  await page.getByRole('option', { name }).tap()
}

/** Moves the pointer from one end of the chart to the other. On phones the finger is lifted at the end. */
async function followChart(page: Page, chart: Locator, isMobile: boolean): Promise<void> {
  // The box is measured relative to the window, as the pointer's positions are, so scrolling has
  // to come first.
  await chart.scrollIntoViewIfNeeded()
  const box = await chart.boundingBox()
  if (!box) throw new Error('The chart is not shown')
  const y = box.y + box.height / 2
  // Stays four pixels inside the edges: a chart at x = 100 with a width of 300 is followed from
  // 104 to 396.
  const [left, right] = [
    { x: box.x + 4, y },
    { x: box.x + box.width - 4, y },
  ]
  if (isMobile) {
    const finger = await startTouch(page)
    await finger.down(left)
    await finger.move(left, right)
    await finger.up()
  } else {
    await page.mouse.move(left.x, left.y)
    // Ten steps send moves along the way, where a single jump would only report the end.
    await page.mouse.move(right.x, right.y, { steps: 10 })
  }
}

test('each chart tells its values along a finger or the mouse', async ({ page, isMobile }) => {
  await signIn(page, CLIENT)
  await page.getByRole('link', { name: 'Прогресс' }).click()
  // Each row holds a section, its chart's name and the form of the value shown. The one for
  // strength, for example, accepts "62.5 кг × 8" but no text around it.
  for (const [section, name, value] of [
    ['Вес', /^График веса/, /^[\d.]+\s*кг \([\d.]+\)$/],
    ['Замеры', /^График замеров: Талия/, /^[\d.]+ см$/],
    ['Сила', /^График силы/, /^[\d.]+ кг × \d+$/],
    ['Кардио', /^Суммарная длительность/, /^\d+мин$/],
  ] as const) {
    // The weight's chart is expected without choosing a section.
    if (section !== 'Вес') await openSection(page, section, isMobile)
    if (section === 'Замеры') {
      await page
        .getByRole('button', { name: /^График и история/ })
        .nth(1)
        .click()
    }
    const chart = page.getByRole('img', { name })
    await followChart(page, chart, isMobile)
    await expect(chart.getByText(value)).toBeVisible()
    // Leaves the chart by a tap or a move elsewhere, after which the value must go.
    if (isMobile) await page.getByRole('heading', { name: 'Прогресс' }).tap()
    else await page.mouse.move(0, 0)
    await expect(chart.getByText(value)).toBeHidden()
  }
})

test('cardio and mobility come back one by one after failures', async ({
  page,
  request,
  isMobile,
}) => {
  // Each path fails once, so the first retry of each part gets through.
  for (const path of ['cardio-progress', 'cardio-progress/records', 'mobility-compliance']) {
    await request.post('/_control/faults', {
      data: { path: `/api/v1.0/my/${path}`, status: 500, times: 1 },
    })
  }
  await signIn(page, CLIENT)
  await page.getByRole('link', { name: 'Прогресс' }).click()
  await openSection(page, 'Кардио', isMobile)
  // Finds the alert by its text, so that a retry presses the button of that failure and not of
  // another.
  const findFailure = (text: string) => page.getByRole('alert').filter({ hasText: text })
  const retry = (text: string) =>
    findFailure(text).getByRole('button', { name: 'Повторить' }).click()
  await expect(findFailure('Не удалось загрузить график кардио')).toBeVisible()
  await retry('Не удалось загрузить рекорды')
  await expect(page.getByText('Самый длинный сет')).toBeVisible()
  // Needs the chart's alert to be there still, so the test fails if retrying the records has
  // reloaded the chart too.
  await retry('Не удалось загрузить график кардио')
  await expect(page.getByRole('img', { name: 'Суммарная длительность за день' })).toBeVisible()

  await openSection(page, 'Мобильность', isMobile)
  await retry('Не удалось загрузить мобильность')
  // Covers the Russian endings after a number: "1 сессия", "2 сессии" and "5 сессий".
  await expect(page.getByText(/сесси[яий]$/).first()).toBeVisible()
})
