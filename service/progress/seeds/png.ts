/*
 * Encodes RGB pixels as a PNG in memory: toPng puts the rows together and compresses them, and
 * chunk frames each part in the order the format demands.
 */
import { crc32, deflateSync } from 'node:zlib'

import type { Picture } from './painting'

function chunk(type: string, data: Buffer): Buffer {
  // The checksum covers the type and the data, while the length counts the data alone.
  const body = Buffer.concat([Buffer.from(type, 'latin1'), data])
  const length = Buffer.alloc(4)
  length.writeUInt32BE(data.length)
  const checksum = Buffer.alloc(4)
  checksum.writeUInt32BE(crc32(body))
  return Buffer.concat([length, body, checksum])
}

export function toPng({ width, height, pixels }: Picture): Buffer {
  const header = Buffer.alloc(13)
  header.writeUInt32BE(width, 0)
  header.writeUInt32BE(height, 4)
  header.set([8, 2], 8) // bit depth 8, colour type RGB
  const rowLength = width * 3
  const rows = Buffer.alloc((rowLength + 1) * height) // each row begins with its filter type, 0
  for (let y = 0; y < height; y++) {
    // At width 240, row 1 is copied from byte 720 to byte 722, past two filter bytes.
    pixels.copy(rows, y * (rowLength + 1) + 1, y * rowLength, (y + 1) * rowLength)
  }
  return Buffer.concat([
    Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a]),
    chunk('IHDR', header),
    chunk('IDAT', deflateSync(rows)),
    chunk('IEND', Buffer.alloc(0)),
  ])
}
