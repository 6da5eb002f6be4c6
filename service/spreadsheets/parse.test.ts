/*
 * Checks the parser through its one public function. Workbooks are built in memory with the
 * library that also reads them, in a ZIP and in an older binary format. Text files are given as
 * bytes, so that the encoding is part of each case. The last tests cover the size limits and the
 * refusal of other binary data.
 */
import { utils, write, type BookType, type WorkSheet } from '@e965/xlsx'
import { expect, test } from 'vitest'

import { parseSpreadsheet } from './parse'

function workbookOf(sheets: Record<string, WorkSheet>, bookType: BookType): Uint8Array {
  const workbook = utils.book_new()
  for (const [name, sheet] of Object.entries(sheets)) utils.book_append_sheet(workbook, sheet, name)
  // Flags belong to sheets by position, so this list has to follow the order of `SheetNames`.
  workbook.Workbook = {
    Sheets: workbook.SheetNames.map((name) => ({ Hidden: name === 'Списки' ? 1 : 0 })),
  }
  return new Uint8Array(write(workbook, { bookType, type: 'array' }))
}

test.each<BookType>(['xlsx', 'biff8'])('a %s workbook reads as its owner sees it', (bookType) => {
  // Dates are day numbers: 46133.75 is 21 April 2026 with three quarters of the day gone, so
  // 18:00. Likewise 0.0625 of a day is an hour and a half.
  const plan = utils.aoa_to_sheet([
    ['Программа', null, null],
    [],
    [null, 'Присед', 62.5],
    [null, { t: 'n', v: 46133, z: 'm/d/yy' }, { t: 'n', v: 46133.75, z: 'd mmm h:mm' }],
    [null, { t: 'n', v: 0.0625, z: '[h]:mm' }, { t: 'n', v: 12500, z: '#,##0.0' }],
    [null, '   ', { t: 'n', v: 125, f: 'C3*2' }],
    [],
  ])
  plan['!merges'] = [utils.decode_range('A1:C1')]
  // The declared range is far larger than the data. The result must still have 3 columns and 6
  // rows, without the empty last one.
  plan['!ref'] = 'A1:Z200'
  const file = workbookOf({ План: plan, Списки: utils.aoa_to_sheet([['x']]), Пусто: {} }, bookType)
  expect(parseSpreadsheet(file)).toEqual({
    sheets: [
      {
        name: 'План',
        columnCount: 3,
        rows: [
          ['Программа'],
          [],
          [null, 'Присед', '62,5'],
          [null, '21.04.2026', '21.04.2026 18:00'],
          [null, '1:30', '12\u00a0500,0'],
          [null, '   ', '125'],
        ],
      },
      { name: 'Пусто', columnCount: 0, rows: [] },
    ],
  })
})

const bytes = (text: string) => new TextEncoder().encode(text)
/** "Жим" in Windows-1251. */
const PRESS = [0xc6, 0xe8, 0xec]

test.each([
  [
    'semicolons beside decimal commas',
    bytes('Жим;62,5\r\nТяга;70,5;;\n'),
    [
      ['Жим', '62,5'],
      ['Тяга', '70,5'],
    ],
  ],
  [
    'a byte order mark',
    bytes('\ufeffЖим,3\nТяга,4'),
    [
      ['Жим', '3'],
      ['Тяга', '4'],
    ],
  ],
  ['Windows-1251', new Uint8Array([...PRESS, 9, 0x33]), [['Жим', '3']]],
  ['UTF-16', new Uint8Array([0xff, 0xfe, 0x16, 0x04, 0x3b, 0, 0x33, 0]), [['Ж', '3']]],
  ['a named separator', bytes('sep=|\r\nа|б,в'), [['а', 'б,в']]],
  [
    'quotes',
    bytes('"Жим, ""узкий""\nхват",3\n5" труба,4'),
    [
      ['Жим, "узкий"\nхват', '3'],
      ['5" труба', '4'],
    ],
  ],
  [
    'words that begin like other formats',
    bytes('ID;PK\nTABLE;1'),
    [
      ['ID', 'PK'],
      ['TABLE', '1'],
    ],
  ],
  ['a web page', bytes('<table><tr><td>Жим</td><td>3</td></tr></table>'), [['Жим', '3']]],
])('text with %s is a table', (_, file, rows) => {
  expect(parseSpreadsheet(file).sheets[0]?.rows).toEqual(rows)
})

test('what is too much for one answer is cut, and the answer says so', () => {
  const long = parseSpreadsheet(bytes('а;б\n'.repeat(10_001)))
  expect([long.sheets[0]?.rows.length, long.warning]).toEqual([10_000, expect.any(String)])
  // The row beyond the limit has only blank cells, so nothing visible is lost and no warning is
  // due.
  expect(parseSpreadsheet(bytes('а;б\n'.repeat(10_000) + ';\n')).warning).toBeUndefined()
  // The only text stands in column 301. The 200 cells that remain are all null, yet they count as
  // columns.
  const wide = parseSpreadsheet(bytes(';'.repeat(300) + 'а'))
  expect([wide.sheets[0]?.columnCount, wide.warning]).toEqual([200, expect.any(String)])
})

test('a picture is no table', () => {
  // A zero among the first bytes marks the file as binary, and it doesn't begin like a workbook.
  expect(() => parseSpreadsheet(new Uint8Array([0xff, 0xd8, 0xff, 0, 1]))).toThrow()
})
