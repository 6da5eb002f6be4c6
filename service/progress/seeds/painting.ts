/**
 * Paints simple pictures into a raw RGB buffer, three bytes per pixel. The background goes first,
 * as it overwrites every row; the strokes are then blended over it in their given order. Each
 * stroke visits only the pixels near it and takes its soft edge from the distance to its outline.
 */
export type Colour = [red: number, green: number, blue: number]

/** A line with round ends, whose radius changes from the first to the second value. */
export interface Stroke {
  from: [x: number, y: number]
  to: [x: number, y: number]
  radius: [number, number]
  colour: Colour
}

interface Painting {
  width: number
  height: number
  /** The colours at the top and at the bottom. */
  background: [Colour, Colour]
  /** Later strokes cover earlier ones. */
  strokes: Stroke[]
}

/** RGB values of all pixels, row by row. */
export interface Picture {
  width: number
  height: number
  pixels: Buffer
}

/**
 * Gives the distance from a point to the stroke's outline, negative inside. The point is projected
 * onto the line, and clamping the share to 0 to 1 makes the ends round. The radius is taken at
 * that place: radii 4 and 2 give 3 halfway, so a point 5 away from the middle is at distance 2.
 */
function distanceTo({ from, to, radius }: Stroke, x: number, y: number): number {
  const [alongX, alongY] = [to[0] - from[0], to[1] - from[1]]
  // A stroke that starts and ends at one point is a dot; the 1 avoids dividing zero by zero.
  const length = alongX ** 2 + alongY ** 2 || 1
  const share = ((x - from[0]) * alongX + (y - from[1]) * alongY) / length
  const place = Math.min(1, Math.max(0, share))
  const distance = Math.hypot(x - from[0] - alongX * place, y - from[1] - alongY * place)
  return distance - radius[0] - (radius[1] - radius[0]) * place
}

function paintStroke(pixels: Buffer, { width, height }: Painting, stroke: Stroke): void {
  const { from, to, colour } = stroke
  // The extra pixel leaves room for the soft edge outside the radius.
  const reach = Math.max(...stroke.radius) + 1
  const [left, right] = [Math.min(from[0], to[0]) - reach, Math.max(from[0], to[0]) + reach]
  const [top, bottom] = [Math.min(from[1], to[1]) - reach, Math.max(from[1], to[1]) + reach]
  for (let y = Math.max(0, Math.floor(top)); y < Math.min(height, bottom); y++) {
    for (let x = Math.max(0, Math.floor(left)); x < Math.min(width, right); x++) {
      // Smooths the edge over one pixel: distance -0.5 covers fully, 0 covers half, and 0.5
      // nothing.
      const cover = Math.min(1, 0.5 - distanceTo(stroke, x, y))
      if (cover <= 0) continue
      const place = (y * width + x) * 3
      colour.forEach((value, index) => {
        const below = pixels[place + index] ?? 0
        pixels[place + index] = Math.round(below + (value - below) * cover)
      })
    }
  }
}

function paintBackground(pixels: Buffer, { width, height, background }: Painting): void {
  const [top, bottom] = background
  for (let y = 0; y < height; y++) {
    const row = top.map((value, index) => value + ((bottom[index] ?? 0) - value) * (y / height))
    const start = y * width * 3
    // The three bytes are repeated along the whole row; fractions are cut off when they become
    // bytes.
    pixels.fill(Buffer.from(row), start, start + width * 3)
  }
}

export function paint(painting: Painting): Picture {
  const { width, height, strokes } = painting
  const pixels = Buffer.alloc(width * 3 * height)
  paintBackground(pixels, painting)
  for (const stroke of strokes) paintStroke(pixels, painting, stroke)
  return { width, height, pixels }
}
