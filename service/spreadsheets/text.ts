const BYTE_ORDER_MARKS = [
  { encoding: 'utf-8', bytes: [0xef, 0xbb, 0xbf] },
  { encoding: 'utf-16le', bytes: [0xff, 0xfe] },
  { encoding: 'utf-16be', bytes: [0xfe, 0xff] },
]

/** Null for binary files. Without a byte order mark, the encoding is UTF-8 or else Windows-1251. */
export function decodeText(file: Uint8Array): string | null {
  const marked = BYTE_ORDER_MARKS.find(({ bytes }) => bytes.every((byte, at) => file[at] === byte))
  if (marked) return new TextDecoder(marked.encoding).decode(file)
  if (file.subarray(0, 4096).some((byte) => byte < 9)) return null
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(file)
  } catch {
    return new TextDecoder('windows-1251').decode(file)
  }
}

/** The separator is the character that occurs in most lines: decimal commas occur in some only. */
function findSeparator(text: string): string {
  const lines = text.slice(0, 20_000).split('\n')
  const uses = (separator: string) => lines.filter((line) => line.includes(separator)).length
  return ['\t', ';', ','].reduce((best, other) => (uses(other) > uses(best) ? other : best))
}

/** Quoted cells may hold separators, line breaks and doubled quotes. */
export function splitCells(text: string, mostRows: number): string[][] {
  const [heading = '', declared] = /^sep=([,;\t|])\r?\n/.exec(text) ?? []
  const separator = declared ?? findSeparator(text)
  const cell = new RegExp(
    `(?:"([^"]*(?:""[^"]*)*)")?([^\\${separator}\\r\\n]*)(\\${separator}|\\r?\\n|\\r|$)`,
    'gy',
  )
  const rows: string[][] = []
  let row: string[] = []
  for (const [, quoted = '', plain = '', end] of text.slice(heading.length).matchAll(cell)) {
    row.push(quoted.replaceAll('""', '"') + plain)
    if (end === separator) continue
    rows.push(row)
    if (rows.length === mostRows) break
    row = []
  }
  return rows
}
