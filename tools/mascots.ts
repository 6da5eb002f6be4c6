/** Creates the mascot's pictures for the product tour: `node --import tsx tools/mascots.ts`. */
import { mkdirSync, writeFileSync } from 'node:fs'
import { crc32, deflateSync } from 'node:zlib'

import { MASCOT_FIGURE } from '../src/ui/mascotFigure'

/**
 * A picture has 36 by 36 cells, each drawn as 8 by 8 pixels, which makes 288 pixels a side.
 */
const SIZE = 36
const SCALE = 8
/**
 * The slash at the end matters: without it, file names would resolve beside the folder, not in it.
 */
const FOLDER = new URL('../public/mascots/', import.meta.url)

/** Colours of the light theme; the light `rim` makes the figure visible on dark cards. */
const COLOURS = {
  nothing: '00000000',
  rim: 'fffefaff',
  o: '000000ff',
  k: '141413ff',
  a: 'c96442ff',
  s: 'f3d9c8ff',
}
type Colour = keyof typeof COLOURS

type Point = [x: number, y: number]
/** Colours by pixel index. */
type Part = Map<number, Colour>

/**
 * Cells are numbered row by row: x = 2, y = 1 gives 38. Nothing checks the range, so an x of 36
 * would land at the start of the next row.
 */
const at = (x: number, y: number): number => y * SIZE + x
/**
 * Where parts overlap, the later one wins, because a map keeps the last value for a key.
 */
const join = (...parts: Part[]): Part => new Map(parts.flatMap((part) => [...part]))

/**
 * Moves each pixel to the index that `toPlace` returns for its old column and row.
 */
function turn(part: Part, toPlace: (x: number, y: number) => number): Part {
  return new Map(
    [...part].map(([place, colour]) => [toPlace(place % SIZE, Math.floor(place / SIZE)), colour]),
  )
}

/**
 * Column 12 becomes 23, so a left arm turns into the matching right one.
 */
const mirror = (part: Part): Part => turn(part, (x, y) => at(SIZE - 1 - x, y))
const both = (part: Part): Part[] => [part, mirror(part)]

function block(colour: Colour, [left, top]: Point, width: number, height = width): Part {
  const places = Array.from({ length: width * height }, (_, index) =>
    at(left + (index % width), top + Math.floor(index / width)),
  )
  return new Map(places.map((place) => [place, colour]))
}

/**
 * Draws lines with a brush of 2 by 2 cells, whose top left corner follows the points. The longer
 * of the two distances sets the number of steps, so that no gaps arise: from [12, 19] to [7, 22]
 * there are 5 steps, through rows 20, 20, 21, 21 and 22.
 */
function stroke(colour: Colour, ...[start, ...stops]: [Point, ...Point[]]): Part {
  const spots = [block(colour, start, 2)]
  let [x, y] = start
  for (const [toX, toY] of stops) {
    const steps = Math.max(Math.abs(toX - x), Math.abs(toY - y))
    const [stepX, stepY] = [(toX - x) / steps, (toY - y) / steps]
    for (let step = 1; step <= steps; step++) {
      const spot: Point = [Math.round(x + stepX * step), Math.round(y + stepY * step)]
      spots.push(block(colour, spot, 2))
    }
    ;[x, y] = [toX, toY]
  }
  return join(...spots)
}

/** The figure's pixels in the given rows and columns, without outlines. */
function cut([top, bottom]: Point, [left, right]: Point = [0, 27]): Part {
  // Both ends of the ranges are included. The shift by 4 columns centres the 28 columns of the
  // figure in the 36 of the picture; row 7 comes to y = 12.
  const part: Part = new Map()
  MASCOT_FIGURE.slice(top, bottom + 1).forEach((row, index) => {
    for (let x = left; x <= right; x++) {
      const colour = row[x]
      if (colour === 'k' || colour === 'a' || colour === 's') {
        part.set(at(x + 4, top + index + 5), colour)
      }
    }
  })
  return part
}

const head = cut([7, 13], [10, 17])
/**
 * The head ends at y = 18 and the cut torso starts at y = 22 or lower, so the block fills the rows
 * between them.
 */
const torso = join(cut([17, 22]), block('a', [13, 19], 10, 4))
const body = join(torso, cut([23, 26]))
/** A square without its corner pixels. */
const disc = (colour: Colour, [x, y]: Point, width: number): Part =>
  join(block(colour, [x + 1, y], width - 2, width), block(colour, [x, y + 1], width, width - 2))

const arm = (...points: [Point, ...Point[]]): Part => stroke('s', ...points)
const plates = both(block('a', [2, 23], 3, 9))
const onHip = arm([12, 19], [7, 22], [11, 25])
const hanging = arm([12, 19], [9, 22], [9, 26])

/**
 * Layers by file name, from back to front. Each layer gets its own outline; parts that should show
 * no line between them are joined into one layer.
 */
const poses: Record<string, Part[]> = {
  flexing: [...both(join(arm([12, 19], [6, 19], [7, 13]), block('s', [8, 17], 3))), body, head],
  kettlebell: [
    onHip,
    body,
    head,
    stroke('k', [25, 25], [29, 25], [29, 28]),
    stroke('k', [25, 25], [25, 28]),
    disc('a', [24, 27], 7),
    mirror(arm([12, 19], [8, 22], [8, 25])),
  ],
  confident: [...both(onHip), body, head],
  press: [block('k', [7, 8], 22, 1), cut([0, 27])],
  bicep: [
    hanging,
    body,
    head,
    stroke('k', [25, 17], [32, 17]),
    block('a', [24, 15], 2, 6),
    block('a', [32, 15], 2, 6),
    mirror(arm([12, 19], [9, 24], [5, 18])),
  ],
  bench: [
    block('k', [6, 24], 26, 2),
    block('k', [10, 26], 2, 7),
    block('k', [26, 26], 2, 7),
    join(stroke('s', [27, 18], [31, 18], [31, 29]), block('k', [31, 30], 3, 2)),
    turn(torso, (x, y) => at(y, SIZE - 1 - x)),
    turn(head, (x, y) => at(y - 2, SIZE - 1 - x)),
    arm([19, 17], [19, 8]),
    disc('a', [15, 2], 10),
    disc('k', [18, 5], 4),
  ],
  chill: [
    ...both(arm([12, 19], [7, 16], [11, 12])),
    body,
    join(
      head,
      block('s', [16, 17], 4, 1),
      block('k', [14, 15], 8, 1),
      ...both(block('k', [15, 15], 2)),
    ),
  ],
  deadlift: [
    body,
    head,
    stroke('k', [3, 27], [31, 27]),
    ...plates,
    ...both(arm([12, 19], [10, 22], [10, 27])),
  ],
  side: [
    mirror(arm([12, 19], [7, 16], [3, 11])),
    body,
    head,
    arm([12, 19], [8, 23], [14, 21], [18, 20]),
  ],
  pixel: [
    onHip,
    mirror(arm([12, 19], [7, 19], [6, 12])),
    body,
    head,
    join(
      block('a', [3, 6], 3),
      block('a', [7, 6], 3),
      block('a', [4, 8], 5, 2),
      block('a', [6, 10], 1),
    ),
  ],
}

/** Outlines a part, also where it covers another one. */
function edge(part: Part, colour: Colour): Part {
  // Takes the four direct neighbours, so corners stay open. As a neighbour of column 0 would fall
  // into another row, figures leave two columns free at each side, for outline and rim.
  const around = [...part.keys()].flatMap((place) => [
    place - 1,
    place + 1,
    place - SIZE,
    place + SIZE,
  ])
  // The part comes last and covers the outline inside it.
  return join(new Map(around.map((place) => [place, colour])), part)
}

/**
 * The length counts the data alone, while the checksum also covers the type.
 */
const chunk = (type: string, data: Buffer): Buffer => {
  const content = Buffer.concat([Buffer.from(type), data])
  const numbers = Buffer.alloc(8)
  numbers.writeUInt32BE(data.length)
  numbers.writeUInt32BE(crc32(content), 4)
  return Buffer.concat([numbers.subarray(0, 4), content, numbers.subarray(4)])
}

/** Encodes a PNG with a palette and one byte per pixel. */
function toPng(picture: Part): Buffer {
  const side = SIZE * SCALE
  const header = Buffer.alloc(13)
  header.writeUInt32BE(side)
  header.writeUInt32BE(side, 4)
  // Eight bits per pixel, as indexes into a palette. The three bytes after these stay 0: standard
  // compression and filtering, no interlacing.
  header.set([8, 3], 8)
  // Palette and names follow the same order of keys, so a name's position is its colour's index.
  // The fourth byte of a colour is its opacity, which PNG stores in a chunk of its own.
  const palette = Object.values(COLOURS).map((colour) => Buffer.from(colour, 'hex'))
  const names = Object.keys(COLOURS)
  // Each row starts with a 0, for no filter. Pixel 17 shows cell 2, and empty cells become
  // transparent.
  const rows = Array.from({ length: side }, (_, y) => [
    0,
    ...Array.from({ length: side }, (_, x) =>
      names.indexOf(picture.get(at(Math.floor(x / SCALE), Math.floor(y / SCALE))) ?? 'nothing'),
    ),
  ])
  return Buffer.concat([
    Buffer.from('\x89PNG\r\n\x1a\n', 'latin1'),
    chunk('IHDR', header),
    chunk('PLTE', Buffer.concat(palette.map((colour) => colour.subarray(0, 3)))),
    chunk('tRNS', Buffer.concat(palette.map((colour) => colour.subarray(3)))),
    chunk('IDAT', deflateSync(Buffer.from(rows.flat()), { level: 9 })),
    chunk('IEND', Buffer.alloc(0)),
  ])
}

mkdirSync(FOLDER, { recursive: true })
for (const [name, layers] of Object.entries(poses)) {
  // The dark outlines come first, layer by layer; the rim then surrounds the finished figure as a
  // whole.
  const figure = join(...layers.map((layer) => edge(layer, 'o')))
  writeFileSync(new URL(`${name}.png`, FOLDER), toPng(edge(figure, 'rim')))
}
