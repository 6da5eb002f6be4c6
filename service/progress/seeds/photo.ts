import type { Picture } from './painting'

/** Each pixel of the picture becomes a JPEG block of 8 × 8 pixels. */
const QUANTUM = 8
/** The coefficient by which a block gets a gradient between its neighbours' colours. */
const SLOPE = -1.139 / QUANTUM
/** The number of noise coefficients per block, which give the file the size of a real photo. */
const GRAINS = 14

/** JPEG codes numbers by their length in bits. Here, each length has a Huffman code of four bits. */
const KINDS = [0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11]
const KIND_BITS = 4

class BitWriter {
  readonly #bytes: Buffer
  #length = 0
  #bits = 0
  #count = 0

  constructor(capacity: number) {
    this.#bytes = Buffer.allocUnsafe(capacity)
  }

  write(value: number, count: number): void {
    this.#bits = (this.#bits << count) | value
    this.#count += count
    while (this.#count >= 8) {
      this.#count -= 8
      const byte = (this.#bits >> this.#count) & 0xff
      this.#bytes[this.#length++] = byte
      if (byte === 0xff) this.#bytes[this.#length++] = 0 // byte stuffing: 0xff alone would start a marker
    }
    this.#bits &= 0xff
  }

  /** Writes the length's code, then the bits. Negative numbers are stored as `value - 1`. */
  writeNumber(value: number): void {
    const length = 32 - Math.clz32(Math.abs(value))
    this.write(length, KIND_BITS)
    if (length > 0) this.write(value < 0 ? value + (1 << length) - 1 : value, length)
  }

  finish(): Buffer {
    this.write(0x7f, 7)
    return this.#bytes.subarray(0, this.#length)
  }
}

function segment(marker: number, content: readonly number[]): Buffer {
  const length = content.length + 2
  return Buffer.from([0xff, marker, length >> 8, length & 0xff, ...content])
}

function describe(width: number, height: number): Buffer[] {
  const size = [height, width].flatMap((points) => [points >> 8, points & 0xff])
  const planes = [1, 2, 3].flatMap((plane) => [plane, 0x11, 0])
  const codes = [0, 0, 0, KINDS.length, ...Array.from({ length: 12 }, () => 0), ...KINDS]
  return [
    segment(0xdb, [0, ...Array.from({ length: 64 }, () => QUANTUM)]),
    segment(0xc0, [8, ...size, 3, ...planes]),
    segment(0xc4, [0, ...codes, 0x10, ...codes]),
    segment(0xda, [3, 1, 0, 2, 0, 3, 0, 0, 63, 0]),
  ]
}

/** Brightness and two colour differences, around zero. */
function toPlanes({ pixels }: Picture): Float32Array[] {
  const points = pixels.length / 3
  const [light, blueness, redness] = [0, 1, 2].map(() => new Float32Array(points))
  if (!light || !blueness || !redness) return []
  for (let point = 0; point < points; point++) {
    const [red = 0, green = 0, blue = 0] = pixels.subarray(point * 3, point * 3 + 3)
    const brightness = 0.299 * red + 0.587 * green + 0.114 * blue
    light[point] = brightness - 128
    blueness[point] = (blue - brightness) * 0.564
    redness[point] = (red - brightness) * 0.713
  }
  return [light, blueness, redness]
}

/**
 * Quickly creates a JPEG file as large as a phone photo: each pixel becomes a block, and noise adds the
 * size.
 */
export function develop(picture: Picture): Buffer {
  const { width, height } = picture
  const planes = toPlanes(picture).map((values) => ({ values, former: 0 }))
  const bits = new BitWriter(width * height * 60)
  let noise = 1
  const grain = (): number => {
    noise = (Math.imul(noise, 1664525) + 1013904223) | 0
    return noise < 0 ? -1 : 1
  }
  for (let point = 0; point < width * height; point++) {
    for (const [index, plane] of planes.entries()) {
      const { values } = plane
      const value = values[point] ?? 0
      const mean = Math.round(value)
      bits.writeNumber(mean - plane.former)
      plane.former = mean
      for (const step of [1, width]) {
        const slope = (values[point + step] ?? value) - (values[point - step] ?? value)
        bits.writeNumber(Math.round(slope * SLOPE) || grain())
      }
      for (let count = index === 0 ? GRAINS : 0; count > 0; count--) bits.writeNumber(grain())
      bits.write(0, KIND_BITS) // end of block
    }
  }
  const head = describe(width * 8, height * 8)
  return Buffer.concat([
    Buffer.from([0xff, 0xd8]),
    ...head,
    bits.finish(),
    Buffer.from([0xff, 0xd9]),
  ])
}
