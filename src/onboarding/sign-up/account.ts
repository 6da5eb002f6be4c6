/*
 * Holds the account part of a sign-up form from its empty state to the request. The fault finders
 * return a message or undefined for each field, so the form is complete when no message is left.
 * For the request, the confirmation is dropped, and email and phone are trimmed, but the password
 * goes out exactly as typed.
 */
import type { ConsentPolicy } from '@/domain/consent'
import {
  isEmailAddress,
  isPhoneNumber,
  readTelegramName,
  REGISTRATION_LIMITS,
  validateRegistrationPassword,
  type NewClientAccount,
} from '@/domain/registration'

/**
 * Also used by useSignUp to wipe the form after a registration: it copies these values over the
 * account, so a field missing here would keep what was entered.
 */
export const beginAccount = () => ({
  email: '',
  password: '',
  confirmation: '',
  phone: '',
  telegramUsername: '',
  generalConsent: false,
  healthConsent: false,
})

/** The fields that both sign-up forms share. */
export type Account = ReturnType<typeof beginAccount>

export const WRONG_EMAIL = 'Введите адрес вида anna@example.ru'

/**
 * A password of exactly the limit is allowed. For a longer one this is the only fault reported.
 */
function findPasswordFault(password: string, email: string): string | null {
  // Don't limit it with `maxlength`: a silently truncated password wouldn't be the one typed.
  if (password.length > REGISTRATION_LIMITS.password) return 'Пароль слишком длинный.'
  return validateRegistrationPassword(password, email)
}

/**
 * The keys must equal the `data-field` names, by which useFieldFaults decides whose error to show.
 * Two empty password fields match, so the confirmation has no fault then.
 */
export const findAccountFaults = ({ email, password, confirmation, phone }: Account) => ({
  email: isEmailAddress(email) ? undefined : WRONG_EMAIL,
  password: findPasswordFault(password, email) ?? undefined,
  confirmation: confirmation === password ? undefined : 'Пароли не совпадают',
  phone: isPhoneNumber(phone) ? undefined : 'Введите номер телефона',
})

/**
 * Both checkboxes share one fault, so a single `data-field` named 'consents' has to enclose them.
 */
export const findConsentFaults = ({ generalConsent, healthConsent }: Account) => ({
  consents:
    generalConsent && healthConsent ? undefined : 'Без обоих согласий зарегистрироваться нельзя',
})

/** Both consents are recorded with the version and text hash of the general one. */
export const toNewAccount = (
  { email, password, phone, telegramUsername, generalConsent, healthConsent }: Account,
  policy: ConsentPolicy | undefined,
): NewClientAccount => ({
  email: email.trim(),
  password,
  phone: phone.trim(),
  telegramUsername: readTelegramName(telegramUsername) || undefined,
  generalConsentGranted: generalConsent,
  healthDataConsentGranted: healthConsent,
  consentPolicyVersion: policy?.clientGeneral.version ?? '1.0',
  consentTextHash: policy?.clientGeneral.textHash ?? '',
})
