/** What people enter to sign up, with a personal invitation as well as with a reusable link. */
export interface NewClientAccount {
  email: string
  password: string
  phone: string
  telegramUsername?: string
  generalConsentGranted: boolean
  healthDataConsentGranted: boolean
  /** "1.0" with an empty hash while the policy is not known. */
  consentPolicyVersion: string
  consentTextHash: string
}

/** The longest texts that the service takes. */
export const REGISTRATION_LIMITS = {
  name: 100,
  email: 254,
  password: 200,
  phone: 40,
  telegramUsername: 64,
  contraindications: 2000,
  answer: 5000,
} as const

export const isEmailAddress = (text: string): boolean =>
  /^[^\s@]+@[^\s@][^\s.@]*\.[^\s@]+$/.test(text.trim())

export const isPhoneNumber = (text: string): boolean => text.replaceAll(/[^0-9]/g, '').length >= 5

/**
 * Finds the user name in what people enter: a link to their profile, or the name with or without "@". Empty
 * for a phone number, which nobody can be found by.
 */
export function readTelegramName(text: string): string {
  const name = text
    .trim()
    .replace(/^(https?:\/\/)?(www\.)?(t|telegram)\.me\//i, '')
    .replace(/^@/, '')
    .replace(/[/?#].*/, '')
  return /^[+\d\s()-]*$/.test(name) ? '' : name
}

/** The reason why the password is refused, else null. */
export function validateRegistrationPassword(password: string, email: string): string | null {
  if (password.length < 8) return 'Используйте минимум 8 символов.'
  if (!/\p{Lu}/u.test(password)) return 'Добавьте хотя бы одну заглавную букву.'
  if (!/\p{Nd}/u.test(password)) return 'Добавьте хотя бы одну цифру.'
  const isEmail = password.toLowerCase() === email.trim().toLowerCase()
  return isEmail ? 'Пароль не должен совпадать с email.' : null
}
