/*
 * Runs the redaction on short samples, on very long repetitive texts with a time limit, and on a
 * nested report. Some samples, such as `/clients/42`, must come back unchanged.
 */
import { expect, test } from 'vitest'

import { redactReportText, stringifyRedacted } from './redaction'

test.each([
  [
    'GET https://app.example/invite/Tz7wRb2dLx9H?x=1',
    'GET https://app.example/invite/[redacted]?x=1',
  ],
  ['"/JOIN/abc/def"', '"/JOIN/[redacted]/def"'],
  [
    'POST https://app.example/api/v1.0/public/onboarding/Tz7w%2Fb/submit',
    'POST https://app.example/api/v1.0/public/onboarding/[redacted]/submit',
  ],
  ['public/invitations/Tz7w timed out', 'public/invitations/[redacted] timed out'],
  ['?redirect=%2finvite%2Fabc-1.2&x', '?redirect=%2finvite%2F[redacted]&x'],
  ['token eyJhbGciOi.eyJzdWIi.c2lnbmF0dXJl expired', 'token [redacted] expired'],
  ['Authorization: Bearer abc.DEF-123=', 'Authorization: Bearer [redacted]'],
  [
    'https://app.example/#state=1a&code=2b',
    'https://app.example/#state=[redacted]&code=[redacted]',
  ],
  ['no client anna.sokolova+1@mail.example.ru here', 'no client [redacted] here'],
  ['to=anna@mail.ru+boris@mail.ru', 'to=[redacted][redacted]'],
  ['at setup@https://app.example/assets/a.js:1:2', 'at setup@https://app.example/assets/a.js:1:2'],
  ['/invite/ and /clients/42', '/invite/ and /clients/42'],
])('%s', (text, redacted) => {
  expect(redactReportText(text)).toBe(redacted)
})

// These parts resemble beginnings of the patterns, so an expression that backtracks too much would
// try again from very many positions.
test.each(['a', 'eyJ-', 'a.', 'a+', '%2F', 'Bearer ', ' ', 'a@b-', '/invite/'])(
  'a message that repeats "%s" does not hold up the page',
  (part) => {
    // About 200,000 characters: `eyJ-` is repeated 50,000 times; for `Bearer ` the fraction is
    // dropped, which gives 28,571.
    const text = part.repeat(200_000 / part.length)
    const start = performance.now()
    redactReportText(text)
    expect(performance.now() - start).toBeLessThan(1000)
  },
)

test('values are redacted at every depth, names are kept', () => {
  // The same path is used as a name and as a value, because the replacer of `JSON.stringify` can
  // change only the value.
  const report = { '/invite/abc': ['/invite/abc', { stack: '/join/x' }], line: 3 }
  expect(JSON.parse(stringifyRedacted(report))).toEqual({
    '/invite/abc': ['/invite/[redacted]', { stack: '/join/[redacted]' }],
    line: 3,
  })
})
