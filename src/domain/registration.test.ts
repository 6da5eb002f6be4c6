/*
 * Checks how sign-up input is judged and read: passwords, email addresses, phone numbers and
 * Telegram names.
 */
import { expect, test } from 'vitest'

import {
  isEmailAddress,
  isPhoneNumber,
  readTelegramName,
  validateRegistrationPassword,
} from './registration'

// The first fault found is returned, so each refused password passes the checks that come before
// its own. The address is compared without outer spaces or letter case. The last password has
// exactly 8 characters, and its Cyrillic capital counts.
test.each([
  ['Ab1', 'Используйте минимум 8 символов.'],
  ['parol-123', 'Добавьте хотя бы одну заглавную букву.'],
  ['Parol-parol', 'Добавьте хотя бы одну цифру.'],
  ['Anna1@Mail.test', 'Пароль не должен совпадать с email.'],
  ['Пароль-1', null],
])('%s', (password, fault) => {
  expect(validateRegistrationPassword(password, ' anna1@mail.test ')).toBe(fault)
})

test.each([
  ['a@b.c', true],
  [' anna@mail.test ', true],
  ['anna@mail', false],
  ['anna @mail.test', false],
  ['anna@mail@test.ru', false],
])('the address %s', (text, isAddress) => {
  expect(isEmailAddress(text)).toBe(isAddress)
})

test('a phone number has five digits, whatever stands between them', () => {
  expect(isPhoneNumber('+7 (9) 2-1-5')).toBe(true)
  expect(isPhoneNumber('тел. 12-34')).toBe(false)
})

test.each([
  'anna_k',
  ' @anna_k ',
  'https://t.me/anna_k',
  'T.me/anna_k/',
  'http://telegram.me/anna_k?a=1',
])('the Telegram name in "%s"', (text) => {
  expect(readTelegramName(text)).toBe('anna_k')
})

// With the link's beginning cut off, only digits, spaces and phone punctuation remain, which
// yields an empty name.
test.each(['+7 999 123-45-67', '89991234567', 'https://t.me/+79991234567'])(
  'the phone number "%s" is no Telegram name',
  (text) => {
    expect(readTelegramName(text)).toBe('')
  },
)
