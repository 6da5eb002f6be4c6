/*
 * Checks which failures of a registration or photo upload become an ApiError with words for the
 * user, and which stay a PublicCapabilityRequestError. The messages are matched by their first
 * words.
 */
import { expect, test } from 'vitest'

import { ApiError } from '@/core/errors'

import { PublicCapabilityRequestError } from './publicRequestErrors'
import { toPhotoUploadError, toRegistrationSubmitError } from './registrationErrors'

/**
 * The address in the detail shows whether the service's own text slips through.
 */
const answer = (status: number, error_code?: string): ApiError =>
  new ApiError(status, { error_code, detail: 'Cannot register anna@mail.test' })

// The code's case matters: the lower-case one falls back to the text for 409. 'toString' must not
// find an inherited property, and 422 has no text of its own.
test.each([
  [answer(400, 'ClientUsers.EmailAlreadyTaken'), /^Этот email уже зарегистрирован/],
  [answer(409, 'OnboardingLinks.UsageLimitReached'), /^По этой ссылке больше нельзя/],
  [answer(409, 'clientusers.emailalreadytaken'), /^Не удалось завершить регистрацию/],
  [answer(429, 'toString'), /^Слишком много попыток/],
  [answer(410), /^Ссылка больше недействительна/],
  [answer(422), /^Не удалось принять данные/],
])('a refusal says what to do next: %o', (failure, words) => {
  const error = toRegistrationSubmitError(failure)
  expect(error).toBeInstanceOf(ApiError)
  expect(error.message).toMatch(words)
  expect(JSON.stringify(error)).not.toContain('anna')
})

// A 500 is a known failure but has no advice for the user; 503 and 408 leave the outcome open.
test.each([
  [answer(500), false],
  [answer(503), true],
  [answer(408), true],
])('without a usable answer only that is known: %o', (failure, outcomeUnknown) => {
  const error = toRegistrationSubmitError(failure)
  expect(error).toBeInstanceOf(PublicCapabilityRequestError)
  expect(error).toMatchObject({ status: failure.status, outcomeUnknown })
})

test('a photo is refused in words when the link is', () => {
  expect(toPhotoUploadError(answer(410, 'OnboardingLinks.Expired')).message).toMatch(/^Срок/)
  // Without a known code, 415 concerns the photo alone and gets no registration message.
  expect(toPhotoUploadError(answer(415))).toBeInstanceOf(PublicCapabilityRequestError)
})
