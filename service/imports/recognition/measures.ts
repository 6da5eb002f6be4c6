import { plain } from '../../exercises/search'

export type Range = readonly [min: number, max: number]

/** Lower case with one kind of dash and times sign. Keeps the length, so that positions stay valid. */
export function tidy(text: string): string {
  return plain(text)
    .replaceAll(/[–—−]/g, '-')
    .replaceAll(/\s/g, ' ')
    .replaceAll(/(?<=\d *(?:(?:подх|сет)[а-я]*\.?)? *)[xх×*](?= *(?:\d|мак|max|до ))/g, 'x')
}

export const toNumber = (text: string): number => Number(text.replace(',', '.'))

export function readNumbers(text: string): number[] {
  return (text.match(/\d+(?:[.,]\d+)?/g) ?? []).map(toNumber)
}

/** Small numbers without a unit are minutes. */
export function readSeconds(text: string): number | undefined {
  const [, minutes, seconds] = /(\d+):(\d\d)/.exec(text) ?? []
  if (minutes && seconds) return Number(minutes) * 60 + Number(seconds)
  const [amount] = readNumbers(text)
  if (amount === undefined) return undefined
  const isInMinutes = /мин|min/.test(text) || (amount <= 10 && !/сек|sec|\d *[сc"]/.test(text))
  return Math.round(isInMinutes ? amount * 60 : amount)
}

/** One range for all sets, "8-10", or one for each, "12/10/8". */
export function readRepetitions(text: string): Range[] {
  const [, day, month] = /^(\d\d)\.(\d\d)\.\d{4}$/.exec(text) ?? []
  if (day && month) return [[Number(day), Number(month)]] // spreadsheet programs convert "8-10" into a date
  const [list = ''] = /^\d+(?: *[-,/;] *\d+(?![\d.,]* *кг))*/.exec(text) ?? []
  const isRow = /^\d+(?: *- *\d+){2,}$/.test(list)
  return list
    .split(isRow ? '-' : /[,/;]/)
    .map((part) => part.split('-').map(Number))
    .filter(([first]) => first)
    .map((numbers) => [Math.min(...numbers), Math.max(...numbers)])
}

/** "+5 кг", "80%" and "RPE 8" are relative to a weight that the table doesn't contain. */
const RELATIVE = /^[+-]|%|rpe|rir|пм(?![а-я])/

/** In kilograms, one for all sets or one for each: "62,5", "60/65/70". "2x6 кг" are two dumbbells. */
export function readWeights(text: string): number[] {
  if (RELATIVE.test(text.trim())) return []
  const [, each = text] = /x(.*)/.exec(text) ?? []
  return each.split(/[/;-]|, /).flatMap((part) => readNumbers(part).slice(0, 1))
}
