import { crc32, deflateSync } from 'node:zlib'

export type Colour = [red: number, green: number, blue: number]

/** A stroke with round ends; its radius goes from the first to the second. */
export interface Stroke {
  from: [x: number, y: number]
  to: [x: number, y: number]
  radius: [number, number]
  colour: Colour
}

interface Painting {
  width: number
  height: number
  /** From top to bottom. */
  background: [Colour, Colour]
  /** The later ones lie above. */
  strokes: Stroke[]
}

function distanceTo({ from, to, radius }: Stroke, x: number, y: number): number {
  const [alongX, alongY] = [to[0] - from[0], to[1] - from[1]]
  const length = alongX ** 2 + alongY ** 2 || 1
  const share = ((x - from[0]) * alongX + (y - from[1]) * alongY) / length
  const place = Math.min(1, Math.max(0, share))
  const distance = Math.hypot(x - from[0] - alongX * place, y - from[1] - alongY * place)
  return distance - radius[0] - (radius[1] - radius[0]) * place
}

function chunk(type: string, data: Buffer): Buffer {
  const body = Buffer.concat([Buffer.from(type, 'latin1'), data])
  const length = Buffer.alloc(4)
  length.writeUInt32BE(data.length)
  const checksum = Buffer.alloc(4)
  checksum.writeUInt32BE(crc32(body))
  return Buffer.concat([length, body, checksum])
}

function paintStroke(pixels: Buffer, { width, height }: Painting, stroke: Stroke): void {
  const { from, to, colour } = stroke
  const reach = Math.max(...stroke.radius) + 1
  const [left, right] = [Math.min(from[0], to[0]) - reach, Math.max(from[0], to[0]) + reach]
  const [top, bottom] = [Math.min(from[1], to[1]) - reach, Math.max(from[1], to[1]) + reach]
  for (let y = Math.max(0, Math.floor(top)); y < Math.min(height, bottom); y++) {
    for (let x = Math.max(0, Math.floor(left)); x < Math.min(width, right); x++) {
      const cover = Math.min(1, 0.5 - distanceTo(stroke, x, y))
      if (cover <= 0) continue
      const place = y * (width * 3 + 1) + 1 + x * 3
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
    const start = y * (width * 3 + 1) + 1
    pixels.fill(Buffer.from(row), start, start + width * 3)
  }
}

/** Draws the strokes and gives the picture as a PNG file. */
export function paint(painting: Painting): Buffer {
  const { width, height, strokes } = painting
  const pixels = Buffer.alloc((width * 3 + 1) * height)
  paintBackground(pixels, painting)
  for (const stroke of strokes) paintStroke(pixels, painting, stroke)

  const header = Buffer.alloc(13)
  header.writeUInt32BE(width, 0)
  header.writeUInt32BE(height, 4)
  header.set([8, 2], 8) // eight bits for each of red, green and blue
  return Buffer.concat([
    Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a]),
    chunk('IHDR', header),
    chunk('IDAT', deflateSync(pixels)),
    chunk('IEND', Buffer.alloc(0)),
  ])
}
