import type { CellObject } from '@e965/xlsx'

const pad = (part: number): string => String(part).padStart(2, '0')

function formatDay(date: Date, hasTime: boolean): string {
  const day = [pad(date.getUTCDate()), pad(date.getUTCMonth() + 1), date.getUTCFullYear()].join('.')
  return hasTime ? `${day} ${pad(date.getUTCHours())}:${pad(date.getUTCMinutes())}` : day
}

/** As a spreadsheet shows it to somebody in Russia, so that copied numbers are numbers there too. */
export function displayCell({ t, v, w, z }: CellObject): string {
  const text = w ?? String(v ?? '')
  const format = String(z)
  // The library writes days in the American order; mere times need no change.
  if (v instanceof Date) return /[dy]|mmm/i.test(format) ? formatDay(v, /h/i.test(format)) : text
  if (typeof v === 'boolean') return v ? 'ИСТИНА' : 'ЛОЖЬ'
  if (t !== 'n') return text
  return text.replaceAll(/(\d),(?=\d{3})/g, '$1\u00a0').replaceAll(/(\d)\.(?=\d)/g, '$1,')
}
