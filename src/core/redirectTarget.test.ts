/*
 * Checks that paths within the site survive with their query and hash, and that anything else,
 * including `/.//evil.example`, which resolves to a path beginning with `//`, gives the start
 * page.
 */
import { expect, test } from 'vitest'

import { readRedirectTarget } from './redirectTarget'

test.each([
  ['/clients?status=active#top', '/clients?status=active#top'],
  ['/c/training', '/c/training'],
  ['//evil.example/x', '/'],
  ['/\\evil.example', '/'],
  ['/\t/evil.example', '/'],
  ['/.//evil.example', '/'],
  ['https://evil.example', '/'],
  ['javascript:alert(1)', '/'],
  ['clients', '/'],
  ['', '/'],
  [['/clients', '/x'], '/'],
  [undefined, '/'],
])('%j continues to %s', (value, target) => {
  expect(readRedirectTarget(value)).toBe(target)
})
