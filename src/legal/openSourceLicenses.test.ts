/*
 * Checks the notice about the uploader and the link to its source code. One test covers which
 * version strings count as a release, the other how far the notice's headings are lowered compared
 * with an ordinary legal document.
 */
import { expect, test } from 'vitest'

import { PRIVACY_POLICY_MARKDOWN } from './legalContent'
import { renderLegalDocument } from './renderLegalDocument'
import { describeSnapshot } from './sourceSnapshot'
import { renderNotice, renderUploaderNotice } from './uploaderNotice'

test('only a released version leads to its own source', () => {
  expect(describeSnapshot('1.4.2')).toEqual({
    label: 'Исходный код для версии 1.4.2',
    address: expect.stringMatching(/^https:.*\/tree\/android-1\.4\.2$/),
  })
  // Near misses: each must lead to the list of all snapshots, even the last one, which differs
  // from a release only by a line break.
  for (const version of [undefined, '', '1.4', '1.4.2.7', '1.4.2-beta', 'v1.4.2', '1.4.2\n']) {
    expect(describeSnapshot(version), version).toEqual({
      label: 'Все снимки исходного кода',
      address: expect.stringMatching(/\/tags$/),
    })
  }
})

test('the notice stands below the page’s heading, and no other document moves', () => {
  // The first level becomes the second, while the sixth stays, since HTML has no `h7`.
  expect(renderNotice('# `a` **b**\n\n###### c')).toBe(
    '<h2><code>a</code> <strong>b</strong></h2>\n<h6>c</h6>\n',
  )
  expect(renderUploaderNotice()).not.toMatch(/[{}]|<h1/)
  expect(renderLegalDocument(PRIVACY_POLICY_MARKDOWN)).toMatch(/^<h1/)
})
