/**
 * Computes the look of the intro film's surroundings for a time in seconds: the background colour,
 * whether it is dark, and the film's scale. The functions keep no state, so the same time gives
 * the same result.
 */
type Colour = readonly [red: number, green: number, blue: number]

/** The film's background colour over time, used for the screen around it. */
const GROUND: readonly (readonly [time: number, colour: Colour])[] = [
  [0, [0, 0, 0]],
  [1.25, [0, 0, 0]],
  [1.5, [12, 14, 16]],
  [1.75, [14, 16, 20]],
  [2.06, [14, 16, 20]],
]
const WHITE: Colour = [255, 255, 255]
/**
 * Must not exceed the last time in GROUND: findGround would find no next entry and return black.
 */
const LIGHT_FROM = 2.06

function findGround(time: number): Colour {
  if (time >= LIGHT_FROM) return WHITE
  const next = GROUND.findIndex(([at]) => at > time)
  const [from, before] = GROUND[next - 1] ?? [0, [0, 0, 0]]
  const [to, after] = GROUND[next] ?? [from, before]
  // At 1.375, halfway between 1.25 and 1.5, part is 0.5 and the colour 6, 7, 8.
  const part = to > from ? (time - from) / (to - from) : 0
  const mix = (a: number, b: number): number => Math.round(a + (b - a) * part)
  return [mix(before[0], after[0]), mix(before[1], after[1]), mix(before[2], after[2])]
}

export const introBackgroundAt = (time: number): string => `rgb(${findGround(time).join(', ')})`

export function isIntroDarkAt(time: number): boolean {
  const [red, green, blue] = findGround(time)
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue < 128
}

const SHRINK_FROM = 1.72
const SHRINK_TO = 2.02

const ease = (part: number): number => (part < 0.5 ? 4 * part ** 3 : 1 - (2 - 2 * part) ** 3 / 2)

/** The film's scale over time: it fills the screen at first and shrinks to a centred square. */
export function introScaleAt(time: number, coverScale: number): number {
  if (coverScale <= 1 || time >= SHRINK_TO) return 1
  if (time <= SHRINK_FROM) return coverScale
  // At 1.87 part is 0.5, so a coverScale of 2 gives 1.5.
  const part = (time - SHRINK_FROM) / (SHRINK_TO - SHRINK_FROM)
  return Number((coverScale - (coverScale - 1) * ease(part)).toFixed(3))
}
