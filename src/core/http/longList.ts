/*
 * Reads one large JSON list record by record, so that the work can pause in between. splitRecords
 * scans the bytes for record boundaries, inSlices pulls the records one at a time, and
 * readLongList parses and collects them. Any failure ends the whole read through toApiError, which
 * throws.
 */
import { inSlices } from '../inSlices'
import { putInPlace } from './places'
import { toApiError } from './readers'

const codeOf = (character: string): number => character.charCodeAt(0)
const QUOTE = codeOf('"')
const BACKSLASH = codeOf('\\')
const isOpening = (code: number): boolean => code === codeOf('{') || code === codeOf('[')
const isClosing = (code: number): boolean => code === codeOf('}') || code === codeOf(']')

const decoder = new TextDecoder()

/** Splits `{"name":[…]}` into the JSON texts of its records. */
function* splitRecords(json: Uint8Array): Generator<Uint8Array, void> {
  // Without a bracket this is -1, so the head is empty and fails the test below.
  const listStart = json.indexOf(codeOf('['))
  const head = decoder.decode(json.subarray(0, listStart + 1))
  // Captive portals answer with a page of their own and status 200.
  if (!/^\s*\{\s*"\w+"\s*:\s*\[$/.test(head)) throw new SyntaxError('The answer is no list')
  let isText = false
  let depth = 0
  let start = 0
  for (let place = listStart + 1; place < json.length; place += 1) {
    const code = json[place] ?? 0
    // Skips the escaped character, so an escaped quote doesn't end the text.
    if (code === BACKSLASH) place += 1
    else if (code === QUOTE) isText = !isText
    else if (isText) continue
    else if (isOpening(code)) {
      if (depth === 0) start = place
      depth += 1
    } else if (isClosing(code)) {
      // At depth 0 this bracket closes the list itself.
      if (depth === 0) return
      depth -= 1
      if (depth === 0) yield json.subarray(start, place + 1)
    }
  }
  throw new SyntaxError('The answer has no end')
}

/** Reads a large answer that consists of one list, without blocking the page. */
export async function readLongList<Item>(pending: Promise<Response>): Promise<Item[]> {
  try {
    const json = new Uint8Array(await (await pending).arrayBuffer())
    const items: Item[] = []
    for await (const record of inSlices(splitRecords(json))) {
      // Sorts lists inside the record; the records keep the order they were sent in.
      items.push(putInPlace(JSON.parse(decoder.decode(record))))
    }
    return items
  } catch (error) {
    return toApiError(error)
  }
}
