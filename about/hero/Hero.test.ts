/*
 * Mounts the hero in a browser, scrolls to computed positions and compares the picture with what
 * that progress should give. The progress changes in an animation frame after the scroll event, so
 * the tests poll `--p` before they read anything else. The print flag and the scroll position
 * belong to the window that the tests share and are therefore reset after each one.
 */
import '../style.css'
import { afterEach, expect, test } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'

import Hero from './Hero.vue'

const find = (selector: string) => {
  const element = document.querySelector<HTMLElement>(selector)
  if (!element) throw new Error(`There is no ${selector}`)
  return element
}
const readProgress = () => Number(find('.track i').style.getPropertyValue('--p'))

async function open(width: number, height: number, heroVariant = 0): Promise<void> {
  await page.viewport(width, height)
  await render(Hero, { props: { heroVariant } })
}

const print = (isPrinted: boolean) => Object.assign(window, { __PRINT_MODE__: isPrinted })

const scrollTo = (top: number) => window.scrollTo({ top, behavior: 'instant' })

/**
 * Reads inline styles rather than computed ones, so a CSS transition still under way can't change
 * the numbers. A window counts as converged once its opacity is about a twentieth or less.
 */
function readPicture() {
  const { opacity } = find('.client').style
  const windows = [...document.querySelectorAll<HTMLElement>('.tool-window')]
  return {
    phase: find('.phases .on').textContent.trim(),
    converged: windows.filter(({ style }) => Number(style.opacity) < 0.051).length,
    card: Number(Number(opacity).toFixed(2)),
    ready: find('.client').classList.contains('ready'),
  }
}

afterEach(() => {
  print(false)
  scrollTo(0)
})

test('the picture follows the scroll, forwards and back', async () => {
  await open(1280, 1000)
  const start = { phase: '01 входящие', converged: 0, card: 0, ready: false }
  expect(readPicture()).toEqual(start)
  const { top } = find('#hero').getBoundingClientRect()
  // The converged windows follow from the `end` values in `toolWindows`: by 0.55 the first two
  // have arrived, by 0.72 the third, and the fourth only at 0.75. The last row returns to the
  // start to show that nothing sticks.
  for (const [progress, picture] of [
    [0.55, { phase: '02 контекст', converged: 2, card: 0, ready: false }],
    [0.72, { phase: '03 решение', converged: 3, card: 0.81, ready: false }],
    [0.73, { phase: '03 решение', converged: 3, card: 0.83, ready: true }],
    [1, { phase: '03 решение', converged: 5, card: 1, ready: true }],
    [0, start],
  ] as const) {
    // At this window height the section scrolls 1600 pixels while pinned, so 0.55 is 880 pixels
    // past its top.
    scrollTo(top + progress * 1600)
    await expect.poll(readProgress).toBeCloseTo(progress)
    expect(readPicture()).toEqual(picture)
  }
})

test('on narrow screens it starts once it sticks, and a turn of the device goes on with it', async () => {
  await open(390, 800)
  // 64 is the stage's sticky `top`. The progress jumps from 0 to 0.12 there, then grows by 1 for
  // each window height: 352 of 800 pixels add 0.44, and 704 add 0.88.
  const sticks = find('.stage').getBoundingClientRect().top - 64
  for (const [top, progress] of [
    [sticks - 20, 0],
    [sticks, 0.12],
    [sticks + 352, 0.56],
    [sticks + 704, 1],
  ] as const) {
    scrollTo(top)
    await expect.poll(readProgress).toBeCloseTo(progress)
  }

  await page.viewport(1200, 800)
  // 1200 pixels is beyond the narrow limit of 960, so the wide formula applies. Its distance is
  // again 1.6 window heights, here 1280 pixels. The position is read after the turn because the
  // layout has changed.
  const { top } = find('#hero').getBoundingClientRect()
  await expect.poll(readProgress).toBeCloseTo(Math.min(1, -top / 1280))
})

test('whatever prints the page gets the finished picture', async () => {
  // The flag has to be set before mounting, as the hero reads it only then.
  print(true)
  await open(1280, 1000)
  await expect.poll(readProgress).toBe(1)
  scrollTo(100)
  await new Promise(requestAnimationFrame)
  expect(readPicture()).toMatchObject({ converged: 5, ready: true })
})

// The variant wraps round: 3 gives the first headline again and 4 the second.
test.each([
  [3, 'У клиентов есть тренер. У тренера должна быть система.'],
  [4, 'Весь клиентский контекст. Одно рабочее место.'],
])('headline %i is one of three', async (heroVariant, headline) => {
  await open(1280, 800, heroVariant)
  await expect.element(page.getByRole('heading', { level: 1, name: headline })).toBeVisible()
})
