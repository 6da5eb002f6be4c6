import { readFile } from 'node:fs/promises'
import { fileURLToPath } from 'node:url'

import type * as z from 'zod'

import { isValidGtin } from '@/domain/gtin'

import { findFile } from '../../storage/files'
import { labelContent } from '../foodSchemas'
import type { LabelSession } from './sessions'

export type ReadLabel = z.output<typeof labelContent> & { gtin: string | null }

/** Loaded on first use. By default, the library loads its WebAssembly file from a public server. */
async function loadDecoder() {
  const { prepareZXingModule, readBarcodes } = await import('zxing-wasm/reader')
  const file = fileURLToPath(import.meta.resolve('zxing-wasm/reader/zxing_reader.wasm'))
  const { buffer: wasmBinary } = new Uint8Array(await readFile(file))
  await prepareZXingModule({ overrides: { wasmBinary }, fireImmediately: true })
  return readBarcodes
}

let decoder: ReturnType<typeof loadDecoder> | undefined

async function readCodes(storageKey = ''): Promise<string[]> {
  const path = findFile(storageKey)
  if (!path) return []
  const readBarcodes = await (decoder ??= loadDecoder())
  const codes = await readBarcodes(await readFile(path))
  return codes.map(({ text }) => text)
}

function parseContent(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}

/** The local service has no text recognition: it reads the table from a QR code on the sample labels. */
export async function readPhotos({ photos }: LabelSession): Promise<ReadLabel> {
  const [codes, tables] = await Promise.all(
    [photos.barcode, photos.nutrition].map((photo) => readCodes(photo?.storageKey)),
  )
  const gtin = codes?.find(isValidGtin) ?? null
  const content = tables?.map(parseContent).find((content) => content instanceof Object)
  return { gtin, ...labelContent.parse(content ?? {}) }
}
