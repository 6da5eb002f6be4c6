/** Creates the intro film of the iPhone application: `node --import tsx tools/introClip.ts`. */
import { execFileSync } from 'node:child_process'
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

import { chromium } from '@playwright/test'

import { introBackgroundAt } from '../src/app/native/intro/timing'
import { findChromium } from './chromium.mjs'

const SIDE = 720
const RATE = 30
/**
 * At 30 frames a second this gives 102 frames, numbered 000 to 101.
 */
const SECONDS = 3.4
/** The second at which the background turns light and the name appears below the logo. */
const LIGHT = 2.06

const INK = '#141413'
const PAPER = '#f5f4ed'
const ACCENT = '#c96442'
const FONT =
  'node_modules/@fontsource-variable/martian-mono/files/martian-mono-latin-wdth-normal.woff2'

/** The progress of an animation from 0 to 1 between two times, with ease-out. */
const pass = (time: number, from: number, to: number): number =>
  1 - (1 - Math.min(1, Math.max(0, (time - from) / (to - from)))) ** 3

/** Seconds that the application's background around the film needs to turn light. */
const LIGHTENING = 0.08

/**
 * Each frame is a complete page that depends on the time alone. At 0.35 seconds, for example, the
 * stem's progress is 1 - 0.5³ = 0.875, so it is 42 units high and starts at y = 14: it grows
 * upwards from its foot at 56.
 */
function draw(time: number): string {
  // Opacity of a rectangle in the last dark colour, which fades over the new background: 1 at 2.06
  // seconds, one half at 2.10 and 0 from 2.14.
  const dark = 1 - Math.min(1, Math.max(0, (time - LIGHT) / LIGHTENING))
  const stem = pass(time, 0.1, 0.6)
  const bar = pass(time, 0.35, 0.8)
  const bowl = pass(time, 0.6, 1.15)
  const name = time < LIGHT ? 0 : pass(time, LIGHT, LIGHT + 0.45)
  // The logo rises by up to 34 pixels while the name appears, to make room for it.
  const lift = 34 * name
  return `
    <body style="margin:0;background:${introBackgroundAt(time)}">
    <svg width="${SIDE}" height="${SIDE}" viewBox="0 0 ${SIDE} ${SIDE}">
      <rect width="100%" height="100%" fill="${introBackgroundAt(LIGHT - 0.01)}"
        opacity="${time < LIGHT ? 0 : dark}"/>
      <g transform="translate(${SIDE / 2 - 112} ${SIDE / 2 - 112 - lift}) scale(3.5)">
        <path fill="${time < LIGHT ? PAPER : INK}" d="M12 ${56 - 48 * stem}h12v${48 * stem}H12z"/>
        <path fill="${ACCENT}" d="M28 8h8v${32 * bar}h-8z"/>
        <path fill="${ACCENT}" opacity="${bowl}" transform="translate(${12 * (1 - bowl)} 0)"
          d="M40 8a16 16 0 0 1 0 32z"/>
      </g>
      <text x="50%" y="${SIDE / 2 + 150}" text-anchor="middle" fill="${INK}" opacity="${name}"
        style="font:700 52px Brand;font-stretch:87.5%">Palvano</text>
    </svg>`
}

const folder = mkdtempSync(join(tmpdir(), 'intro-'))
const browser = await chromium.launch({ executablePath: findChromium() })
try {
  const page = await browser.newPage({ viewport: { width: SIDE, height: SIDE } })
  // Embedded as data, so that the blank page needs no access to files.
  const font = readFileSync(FONT).toString('base64')
  await page.setContent('<html><head></head><body></body></html>')
  await page.addStyleTag({
    content: `@font-face{font-family:Brand;src:url(data:font/woff2;base64,${font});font-weight:100 800;font-stretch:75% 112.5%}`,
  })
  // Waits for the font before the first picture, so that no frame shows the name in a fallback
  // font.
  await page.evaluate(() => document.fonts.load('700 52px Brand'))
  for (let frame = 0; frame < SECONDS * RATE; frame += 1) {
    // oxlint-disable-next-line no-await-in-loop -- one page draws all frames
    await page.evaluate(
      (html) => {
        // Only the body is replaced, so the font's style in the head lasts for all frames.
        const drawn = new DOMParser().parseFromString(html, 'text/html')
        document.body.replaceWith(drawn.body)
      },
      draw(frame / RATE),
    )
    // oxlint-disable-next-line no-await-in-loop
    await page.screenshot({ path: join(folder, `${String(frame).padStart(3, '0')}.png`) })
  }
} finally {
  await browser.close()
}
/**
 * The pattern matches the three digits to which the frames' names are padded.
 */
const input = `-framerate ${RATE} -i ${join(folder, '%03d.png')}`
/**
 * Converts the pictures to BT.709 and also labels the film so, since a player that assumes other
 * colours would show an edge against the application's background.
 */
const colours =
  '-vf scale=out_color_matrix=bt709:out_range=tv,format=yuv420p -colorspace bt709 -color_primaries bt709 -color_trc bt709'
const coding = '-c:v libx264 -preset veryslow -crf 20 -movflags +faststart -an'
const film = 'src/app/native/intro/intro.mp4'
// Runs without a shell. Each space separates two arguments, so none of them may contain one.
execFileSync('ffmpeg', `-y -loglevel error ${input} ${colours} ${coding} ${film}`.split(' '))
rmSync(folder, { recursive: true })
