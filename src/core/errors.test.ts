/*
 * Pins how failures become text, which of them count as network failures, and when a toast
 * appears. Errors are built by hand and passed straight to the functions, so no request leaves the
 * machine. The toast tests share the module's memory of the last toast, and run on a fake clock.
 */
import ky, { TimeoutError } from 'ky'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { ApiError, getErrorMessage, isNetworkFailure, readApiProblem } from './errors'
import { setErrorToaster, showApiErrorToast } from './errorToast'
import { RequestIdentityChangedError } from './identityChange'

const request = new Request('https://api.example/clients')
const lostConnection = new TypeError('Failed to fetch')
/**
 * A real ky error, caught and kept as a value. Without `retry: 0`, ky would repeat the 502 before
 * giving up.
 */
const badGateway = await ky
  .get(request, { retry: 0, fetch: () => Promise.resolve(new Response(null, { status: 502 })) })
  .catch((error: unknown) => error)
const noConnection = 'Не удалось подключиться к серверу. Проверьте соединение и повторите.'
const noAnswer = 'Сервер не ответил. Проверьте соединение и повторите.'
const tooShort = { code: 'Name', description: 'Имя слишком короткое' }
const noEmail = { code: 'Email', description: 'Укажите почту' }

// The repeated validation error appears once in the text, an empty detail gives way to the title,
// and the demo code outranks its detail. Only the last two rows reach the fallback.
test.each([
  [
    'validation',
    new ApiError(400, { errors: [tooShort, noEmail, tooShort] }),
    'Имя слишком короткое. Укажите почту',
  ],
  ['a detail', new ApiError(409, { title: 'Conflict', detail: 'Уже есть' }), 'Уже есть'],
  ['a title', new ApiError(409, { title: 'Занято', detail: '' }), 'Занято'],
  [
    'the demo client',
    new ApiError(403, { error_code: 'Demo.ReadOnly', detail: 'no' }),
    expect.stringContaining('Демо-клиент'),
  ],
  ['a missed deadline', new TimeoutError(request), noAnswer],
  ['a lost connection', lostConnection, noConnection],
  ['an answer without a text', new ApiError(404, null), 'Не удалось'],
  ['a fault of our own', new TypeError('x is undefined'), 'Не удалось'],
])('%s decides the text before the fallback does', (_, error, text) => {
  expect(getErrorMessage(error, 'Не удалось')).toEqual(text)
})

test.each([
  [new ApiError(404, {}), 'Не найдено'],
  [new ApiError(418, null), 'Ошибка (418)'],
  [new Error('internals'), 'Произошла непредвиденная ошибка'],
])('without a fallback %s reads "%s"', (error, text) => {
  expect(getErrorMessage(error)).toBe(text)
})

// The word "network" alone decides nothing: a 500 and an abort that carry it are not network
// failures. Plain strings count too, and the doubled space in "timed  out" must not prevent a
// match.
test.each([
  [lostConnection, true],
  [new TimeoutError(request), true],
  [new TypeError('Load failed'), true],
  [new ApiError(503, null), true],
  [new ApiError(500, { detail: 'network' }), false],
  [badGateway, true],
  [new DOMException('network', 'AbortError'), false],
  [new Error('The operation timed  out'), true],
  ['connection reset by peer', true],
  [new RequestIdentityChangedError(), false],
])('%s: network failure %s', (error, expected) => {
  expect(isNetworkFailure(error)).toBe(expected)
})

test('a problem of another shape gives only what can be shown', () => {
  const errors = { name: ['Required'] }
  const error = new ApiError(400, readApiProblem({ title: 'Проверьте поля', detail: {}, errors }))
  expect(error.validationErrors).toEqual([])
  expect(getErrorMessage(error)).toBe('Проверьте поля')
  expect(readApiProblem('<html>')).toBeNull()
})

const shown = vi.fn<(text: string) => void>()

beforeEach(() => {
  vi.useFakeTimers()
  setErrorToaster(shown)
})

afterEach(() => void vi.useRealTimers())

// The half second runs from the last toast shown, not from the last failure: the one at 300 ms is
// dropped, the one at 600 ms appears. Only the latest text is remembered, so "А" shows again right
// after "Б".
test('failures with one text show one toast in half a second', () => {
  const fail = (text: string, wait: number) => {
    showApiErrorToast(new Error('internals'), text)
    vi.advanceTimersByTime(wait)
  }
  fail('А', 300)
  fail('А', 300)
  fail('А', 0)
  fail('Б', 0)
  fail('А', 0)
  expect(shown.mock.calls.flat()).toEqual(['А', 'А', 'Б', 'А'])
})

test('an ended session and a changed identity show nothing', () => {
  showApiErrorToast(new ApiError(401, { detail: 'Unauthorized' }))
  showApiErrorToast(new RequestIdentityChangedError())
  expect(shown).not.toHaveBeenCalled()
})
