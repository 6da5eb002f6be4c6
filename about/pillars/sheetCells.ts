/**
 * Builds a sample spreadsheet as one flat list: six header cells, then six for each client. Plain
 * strings in `CLIENTS` become cells without a flag, while `err`, `warn` and `ok` attach one. The
 * position alone tells the row and column: index 7 is row 1, column 1, the weight '68.4'.
 */
export interface Cell {
  text: string
  flag?: 'head' | 'err' | 'warn' | 'ok'
}

const err = (text: string): Cell => ({ text, flag: 'err' })
const warn = (text: string): Cell => ({ text, flag: 'warn' })
const ok = (text: string): Cell => ({ text, flag: 'ok' })

const HEADER = ['клиент', 'вес', 'прог-ма', 'RIR', 'чек-ин', 'заметка']

/**
 * Each row needs exactly six entries in the order of `HEADER`. Nothing marks the end of a row
 * after `flat()`, so a missing entry would shift all later cells by one column.
 */
const CLIENTS: (string | Cell)[][] = [
  ['Анна С.', '68.4', 'UL-8', '2', 'ср', ok('−4 кг')],
  ['Игорь Л.', '91.0', 'PPL', '1', err('—'), 'вечером'],
  ['Дарья К.', '59.2', warn('?'), '2', 'пт', 'отпуск'],
  ['Павел Е.', err('#ССЫЛ'), 'FB-3', '3', err('—'), err('ответить')],
  ['Ольга В.', '63.5', 'UL-8', err('?'), 'пн', warn('плечо')],
  ['Тимур Г.', '82.1', warn('Q4 стар.'), '2', 'вт', ok('жим 100')],
  ['Света О.', '72.8', 'FB-3', '2', err('пропала'), err('7 дней')],
  ['Кирилл Д.', '77.4', err('?'), '1', 'чт', 'зал дома'],
  ['Роман И.', warn('—'), 'PPL', '2', err('—'), err('ушёл?')],
  ['Юлия С.', '56.9', 'UL-8', '3', 'сб', 'в 7:00'],
  ['Никита Е.', '88.0', 'FB-3', '2', 'ср', err('оплата?')],
  ['Вика Л.', '61.3', 'PPL', '2', 'вт', 'видео'],
]

/** The cells of a sample spreadsheet with clients, row by row. */
export const sheetCells: Cell[] = [
  ...HEADER.map((text): Cell => ({ text, flag: 'head' })),
  ...CLIENTS.flat().map((cell) => (typeof cell === 'string' ? { text: cell } : cell)),
]
