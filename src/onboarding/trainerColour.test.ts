/*
 * Checks which texts are accepted as an accent colour and whether text stays legible with the
 * accepted ones. For legibility, the accent variables are set on a card in a themed page, a probe
 * inside it resolves the theme's variables to colours, and a canvas of one pixel paints these to
 * measure their contrast.
 */
import { expect, test } from 'vitest'

import { toAccentStyle } from './trainerColour'

// The half-transparent colour is refused because a canvas returns it as `rgba(…)`, without the
// leading `#`. The empty string and null are refused before a canvas is made.
test.each([
  ['#1f6b58', '#1f6b58'],
  ['tomato', '#ff6347'],
  ['rgb(31 107 88 / 40%)', undefined],
  ['transparent', undefined],
  ['var(--error)', undefined],
  ['red; background: url(//a.test)', undefined],
  ['', undefined],
  [null, undefined],
])('%s', (colour, accent) => {
  expect(toAccentStyle(colour)?.['--accent']).toBe(accent)
})

const context = new OffscreenCanvas(1, 1).getContext('2d', { willReadFrequently: true })

/** The luminance of the colour as painted, i.e. rounded and limited to the sRGB range. */
function luminanceOf(colour: string): number {
  if (!context) throw new Error('no canvas')
  context.fillStyle = colour
  context.fillRect(0, 0, 1, 1)
  const [red = 0, green = 0, blue = 0] = [...context.getImageData(0, 0, 1, 1).data].map((value) => {
    const part = value / 255
    return part <= 0.04045 ? part / 12.92 : ((part + 0.055) / 1.055) ** 2.4
  })
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue
}

/**
 * Sorting makes the order of the arguments irrelevant. Black and white give 1.05 / 0.05 = 21.
 */
function contrastOf(text: string, surface: string): number {
  const [dark = 0, light = 0] = [luminanceOf(text), luminanceOf(surface)].sort((a, b) => a - b)
  return (light + 0.05) / (dark + 0.05)
}

/**
 * Five levels for each of three channels make 5 × 5 × 5 = 125 colours.
 */
const steps = [0, 64, 128, 191, 255]
const colours = steps.flatMap((red) =>
  steps.flatMap((green) => steps.map((blue) => `rgb(${red} ${green} ${blue})`)),
)

const PAIRS = [
  ['--on-accent', '--accent'],
  ['--on-accent', '--accent-hover'],
  ['--accent-ink', '--accent-dim'],
  ['--accent-ink', '--card'],
  ['--accent-ink', '--canvas'],
  ['--ink-soft', '--accent-dim'],
] as const

test.each(['light', 'dark'])('any colour of a trainer reads in the %s theme', (theme) => {
  const page = document.createElement('div')
  page.dataset.theme = theme
  const [card, probe] = [document.createElement('div'), document.createElement('i')]
  card.append(probe)
  page.append(card)
  document.body.append(page)

  const painted = (name: string): string => {
    probe.style.color = `var(${name})`
    return getComputedStyle(probe).color
  }
  const worst = PAIRS.map(([text, surface]) => {
    const contrasts = colours.map((colour) => {
      // Every colour sets the same variables, so nothing of the previous one is left.
      for (const [name, value] of Object.entries(toAccentStyle(colour) ?? {})) {
        card.style.setProperty(name, value)
      }
      return contrastOf(painted(text), painted(surface))
    })
    return [`${text} on ${surface}`, Math.min(...contrasts)] as const
  })
  page.remove()
  expect(worst.filter(([, contrast]) => contrast < 4.6)).toEqual([])
})
