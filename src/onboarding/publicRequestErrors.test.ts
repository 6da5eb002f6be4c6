/*
 * Checks the two verdicts on a failed public request, a rejected link and an unknown outcome, and
 * that conversion changes neither. The last test checks that the converted error keeps no part of
 * the request.
 */
import { expect, test } from 'vitest'

import { ApiError } from '@/core/errors'

import {
  isPublicLinkRejected,
  isPublicOutcomeUnknown,
  toPublicRequestError,
} from './publicRequestErrors'

const answer = (status: number): ApiError => new ApiError(status, { error_code: 'Some.Code' })

// No failure is both. A 500 counts as an answer, while 408, 503 and an unreadable body leave open
// whether the request was executed; an abort is neither.
test.each([
  [answer(400), { isRejected: true, isUnknown: false }],
  [answer(404), { isRejected: true, isUnknown: false }],
  [answer(410), { isRejected: true, isUnknown: false }],
  [answer(409), { isRejected: false, isUnknown: false }],
  [answer(500), { isRejected: false, isUnknown: false }],
  [answer(408), { isRejected: false, isUnknown: true }],
  [answer(503), { isRejected: false, isUnknown: true }],
  [new TypeError('Failed to fetch'), { isRejected: false, isUnknown: true }],
  [new DOMException('', 'TimeoutError'), { isRejected: false, isUnknown: true }],
  [new SyntaxError('Unexpected token <'), { isRejected: false, isUnknown: true }],
  [new DOMException('', 'AbortError'), { isRejected: false, isUnknown: false }],
])('%s', (failure, { isRejected, isUnknown }) => {
  // The converted error has no cause to look into, so its verdicts rest on the copied status and
  // outcomeUnknown.
  for (const error of [failure, toPublicRequestError(failure)]) {
    expect(isPublicLinkRejected(error)).toBe(isRejected)
    expect(isPublicOutcomeUnknown(error)).toBe(isUnknown)
  }
})

test('nothing of the request goes on with its failure', () => {
  const failure = Object.assign(new TypeError('POST public/onboarding/Tz7w/submit'), {
    options: { body: '{"password":"Secret-1"}' },
  })
  const error = toPublicRequestError(failure)
  expect(error.cause).toBeUndefined()
  // Stack and JSON are both searched, as the code sits in the message and the password in an extra
  // property.
  expect(`${error.stack} ${JSON.stringify(error)}`).not.toMatch(/Tz7w|Secret/)
})
