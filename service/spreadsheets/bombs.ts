import { inflateRawSync } from 'node:zlib'

const MOST_BYTES = 256 * 1024 * 1024
const DEFLATED = 8

/** Throws if the ZIP archive is too large unpacked. Doesn't trust the sizes in its headers. */
export function refuseBomb(file: Buffer): void {
  if (file.readUInt32BE() !== 0x504b0304) return
  const end = file.lastIndexOf('PK\u0005\u0006', undefined, 'latin1')
  let entry = file.readUInt32LE(end + 16)
  let room = MOST_BYTES
  for (let left = file.readUInt16LE(end + 8); left > 0; left--) {
    const header = file.readUInt32LE(entry + 42)
    const start = header + 30 + file.readUInt16LE(header + 26) + file.readUInt16LE(header + 28)
    if (file.readUInt16LE(header + 8) === DEFLATED) {
      room -= inflateRawSync(file.subarray(start), { maxOutputLength: room }).length
    }
    entry += 46 + [28, 30, 32].reduce((sum, at) => sum + file.readUInt16LE(entry + at), 0)
  }
}
