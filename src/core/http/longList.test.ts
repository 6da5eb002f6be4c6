/*
 * Checks that readLongList returns records unchanged from compact and indented JSON, and rejects a
 * truncated list or an HTML page.
 */
import { expect, test } from 'vitest'

import { readLongList } from './longList'

const answer = (text: string) => Promise.resolve(new Response(text))

// Brackets, escaped quotes and a final backslash inside texts must not count as structure.
test.each([
  ['records of every form', [{ a: 'Жим "лёжа" ]} \\', b: [[{}], { c: null }] }, {}, { '}': '{[' }]],
  ['nobody', []],
])('a long list holds %s as it was sent', async (_, clients) => {
  expect(await readLongList(answer(JSON.stringify({ clients })))).toEqual(clients)
  expect(await readLongList(answer(JSON.stringify({ clients }, null, 2)))).toEqual(clients)
})

test.each([
  ['that was cut off', '{"clients":[{"a":1},{"a"'],
  ['of a hotel network', '<!doctype html><!--[if IE]><p>Войдите</p><![endif]-->'],
])('an answer %s is no list', async (_, text) => {
  await expect(readLongList(answer(text))).rejects.toThrow(SyntaxError)
})
