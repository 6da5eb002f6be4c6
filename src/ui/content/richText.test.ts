/*
 * Compares the ordered pieces of a text with expected ones, including marks that must stay plain.
 */
import { expect, test } from 'vitest'

import { splitRichText } from './richText'

const plain = (text: string) => ({ kind: 'plain', text })

// In the last case a single "]" comes before the closing "]]", and a chip can't contain one, so
// nothing matches.
test.each([
  [
    'Сон **важен** [[срочно]] всегда',
    [
      plain('Сон '),
      { kind: 'bold', text: 'важен' },
      plain(' '),
      { kind: 'chip', text: 'срочно' },
      plain(' всегда'),
    ],
  ],
  ['Не **закрыто', [plain('Не **закрыто')]],
  ['Со **звез*дой** внутри', [plain('Со **звез*дой** внутри')]],
  ['Скобка [[вну]три]] метки', [plain('Скобка [[вну]три]] метки')]],
])('%s', (text, pieces) => {
  expect(splitRichText(text)).toEqual(pieces)
})
