/*
 * Checks `pathTo` through `URL`, which would resolve dots and split at `?` or `#` if an id could
 * leave its segment.
 */
import { expect, test } from 'vitest'

import { pathTo } from './path'

test.each([
  ['42', '42'],
  ['../../dashboard', '..%2F..%2Fdashboard'],
  ['42?all#top', '42%3Fall%23top'],
  ['%2E%2E', '%252E%252E'],
  ['..', '%252E%252E'],
  ['.', '%252E'],
])('the id %s stays one segment', (id, segment) => {
  const client = pathTo`clients/${id}`
  // `client` comes first and stays as it is; encoding it again would change its slash.
  const { href } = new URL(pathTo`${client}/notes/${id}`, 'https://app.example/api/')
  expect(href).toBe(`https://app.example/api/clients/${segment}/notes/${segment}`)
})
