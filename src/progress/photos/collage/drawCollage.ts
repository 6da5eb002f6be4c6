/*
 * Renders a before-and-after collage onto a canvas from a layout table, decoded photos and a logo.
 * One function turns the collage into styled texts, which serve both to load the fonts and to
 * draw, so the two can't disagree about fonts or letters. Loading is asynchronous and drawing is
 * not, so the fonts have to be loaded first for the texts to appear in them. No state is kept here
 * between calls: each drawing repaints the whole canvas.
 */
import { daysBetween, type LocalDate } from '@/core/dates'
import { createDateFormat, formatPluralCount } from '@/core/format'
import { settings } from '@/core/settings'

import { SIDES, type Side } from '../chosenDates'
import { computeCollageCrop, type CollageCrop } from './crop'
import { COLLAGE_LAYOUTS, type CollageFormat } from './formats'

export interface Collage {
  poseName: string
  format: CollageFormat
  dates: Record<Side, LocalDate>
  crops: Record<Side, CollageCrop>
}

/**
 * Drawing only reads the bitmaps and never closes them; that is left to the caller.
 */
export interface CollagePictures {
  photos: Record<Side, ImageBitmap>
  logo: HTMLImageElement
}

/** Fixed colours: the exported picture must not depend on the theme. */
const PAPER = '#f5f4ed'
const INK = '#141413'
const SOFT_INK = '#5e5d59'
const ACCENT = '#c96442'
const BLACK = '#000'

const formatCollageDate = createDateFormat({ day: '2-digit', month: 'long' })

/**
 * Rounds to the nearest week, so 17 days (2.43 weeks) count as 2. The result is negative if
 * `after` is well before `before`.
 */
export const describeWeeks = ({ before, after }: Record<Side, LocalDate>): string =>
  formatPluralCount(Math.round(daysBetween(before, after) / 7), 'НЕДЕЛЯ', 'НЕДЕЛИ', 'НЕДЕЛЬ')

interface CollageText {
  text: string
  font: string
  colour: string
  x: number
  y: number
  align: CanvasTextAlign
}

/**
 * Joins the place and size from the format's layout with words, font, colour and alignment. The
 * pose's name is given in full here, since shortening it needs a context to measure with.
 */
function describeTexts({ poseName, format, dates }: Collage) {
  const { pose, weeks, dates: range, address } = COLLAGE_LAYOUTS[format]
  return {
    pose: {
      ...pose,
      text: poseName.toUpperCase(),
      font: `bold ${pose.size}px "Palvano Mono"`,
      colour: INK,
      align: 'left',
    },
    weeks: {
      ...weeks,
      text: describeWeeks(dates),
      font: `bold ${weeks.size}px "Palvano Mono"`,
      colour: ACCENT,
      align: 'center',
    },
    dates: {
      ...range,
      text: `${formatCollageDate(dates.before)} — ${formatCollageDate(dates.after)}`,
      font: `500 ${range.size}px "Commissioner"`,
      colour: SOFT_INK,
      align: 'center',
    },
    address: {
      ...address,
      text: new URL(settings.publicOrigin).host,
      font: `600 ${address.size}px "Palvano Mono"`,
      colour: INK,
      align: 'left',
    },
  } satisfies Record<string, CollageText>
}

/** Loads the fonts for the collage's texts: a canvas doesn't wait for them, and each alphabet is a file. */
export async function loadCollageFonts(collage: Collage): Promise<void> {
  const texts = Object.values(describeTexts(collage))
  // allSettled: if a font can't be loaded, a fallback font is used.
  await Promise.allSettled(texts.map(({ font, text }) => document.fonts.load(font, text)))
}

type Context = CanvasRenderingContext2D

/**
 * Measures with the context's current font, so that has to be set first. Letters go one by one
 * from the end until the rest fits together with the ellipsis; if nothing fits, the ellipsis alone
 * is returned, even if it is too wide.
 */
export function shortenText(context: Context, text: string, maxWidth: number): string {
  if (context.measureText(text).width <= maxWidth) return text
  // Spreading splits by code points, so a surrogate pair is never cut in half.
  const letters = [...text]
  const shorten = () => `${letters.join('').trimEnd()}…`
  while (letters.length > 0 && context.measureText(shorten()).width > maxWidth) letters.pop()
  return shorten()
}

function drawText(context: Context, { text, font, colour, x, y, align }: CollageText): void {
  context.font = font
  context.fillStyle = colour
  context.textAlign = align
  context.fillText(text, x, y)
}

function drawPhoto(context: Context, side: Side, collage: Collage, photo: ImageBitmap): void {
  const { frame, photos } = COLLAGE_LAYOUTS[collage.format]
  const { x, y } = photos[side]
  const { width, height } = frame
  // The part has the proportions of the frame, so drawing it at the frame's size doesn't distort
  // the photo.
  const part = computeCollageCrop(photo, frame, collage.crops[side])
  context.fillStyle = BLACK
  // A hard shadow: the photo will cover this shifted rectangle except for a strip at the right and
  // the bottom.
  context.fillRect(x + frame.shadow, y + frame.shadow, width, height)
  context.beginPath()
  context.roundRect(x, y, width, height, 5)
  // The clip must end before the border is stroked. A stroke is centred on its path, so the clip
  // would cut off the outer half. The path isn't part of the saved state, so stroke() can still
  // use it after restore().
  context.save()
  context.clip()
  context.drawImage(photo, part.x, part.y, part.width, part.height, x, y, width, height)
  context.restore()
  context.strokeStyle = BLACK
  context.lineWidth = frame.border
  context.stroke()
}

export function drawCollage(
  canvas: HTMLCanvasElement,
  collage: Collage,
  { photos, logo }: CollagePictures,
): void {
  const layout = COLLAGE_LAYOUTS[collage.format]
  const { column, weeks } = layout
  // Set the size only if it has changed, since that clears the canvas and allocates new memory.
  if (canvas.height !== layout.height) Object.assign(canvas, { height: layout.height })
  if (canvas.width !== layout.width) Object.assign(canvas, { width: layout.width })
  const context = canvas.getContext('2d', { alpha: false })
  if (!context) throw new Error('The browser gives no canvas to draw on')

  // Needed for every drawing, as the canvas keeps its old content while its size stays the same.
  context.fillStyle = PAPER
  context.fillRect(0, 0, layout.width, layout.height)
  // Both settings hold for all the texts below, since drawText sets neither. The letter spacing
  // also counts when text is measured, so it has to precede the shortening.
  context.textBaseline = 'top'
  context.letterSpacing = '0.5px'
  const texts = describeTexts(collage)
  context.font = texts.pose.font
  const pose = shortenText(context, texts.pose.text, column.width)
  drawText(context, { ...texts.pose, text: pose })
  for (const { id: side } of SIDES) drawPhoto(context, side, collage, photos[side])

  drawText(context, texts.weeks)
  // Half the text plus a gap of half the font size. It relies on the font and colour that drawText
  // has just set. For a text 200 wide at size 32 and x 540, the reach is 116, so the dashes, 38.4
  // long, start at 385.6 and 656.
  const reach = context.measureText(texts.weeks.text).width / 2 + weeks.size / 2
  const length = weeks.size * 1.2
  for (const start of [weeks.x - reach - length, weeks.x + reach]) {
    context.fillRect(start, weeks.y + weeks.size / 2 - 1, length, 3)
  }
  drawText(context, texts.dates)
  context.fillStyle = BLACK
  context.fillRect(column.x, layout.rule, column.width, 3)
  const { x, y, size } = layout.logo
  context.drawImage(logo, x, y, size, size)
  drawText(context, texts.address)
}
