import type { CellObject } from '@e965/xlsx'

const pad = (part: number): string => String(part).padStart(2, '0')

function formatDay(date: Date, hasTime: boolean): string {
  const day = [pad(date.getUTCDate()), pad(date.getUTCMonth() + 1), date.getUTCFullYear()].join('.')
  return hasTime ? `${day} ${pad(date.getUTCHours())}:${pad(date.getUTCMinutes())}` : day
}

/** Formats a cell as in a Russian spreadsheet program, so that copied numbers are recognised there. */
export function displayCell({ t, v, w, z }: CellObject): string {
  const text = w ?? String(v ?? '')
  const format = String(z)
  // The library formats dates in the American order. Times need no change.
  if (v instanceof Date) return /[dy]|mmm/i.test(format) ? formatDay(v, /h/i.test(format)) : text
  if (typeof v === 'boolean') return v ? 'ИСТИНА' : 'ЛОЖЬ'
  if (t !== 'n') return text
  return text.replaceAll(/(\d),(?=\d{3})/g, '$1\u00a0').replaceAll(/(\d)\.(?=\d)/g, '$1,')
}
