import type { ConsentPolicy } from '@/domain/consent'
import {
  isEmailAddress,
  isPhoneNumber,
  readTelegramName,
  REGISTRATION_LIMITS,
  validateRegistrationPassword,
  type NewClientAccount,
} from '@/domain/registration'

export const beginAccount = () => ({
  email: '',
  password: '',
  confirmation: '',
  phone: '',
  telegramUsername: '',
  generalConsent: false,
  healthConsent: false,
})

/** What everybody enters who signs up, by whatever link they came. */
export type Account = ReturnType<typeof beginAccount>

export const WRONG_EMAIL = 'Введите адрес вида anna@example.ru'

function findPasswordFault(password: string, email: string): string | null {
  // Cut off by the field, it would be another one than people believe.
  if (password.length > REGISTRATION_LIMITS.password) return 'Пароль слишком длинный.'
  return validateRegistrationPassword(password, email)
}

export const findAccountFaults = ({ email, password, confirmation, phone }: Account) => ({
  email: isEmailAddress(email) ? undefined : WRONG_EMAIL,
  password: findPasswordFault(password, email) ?? undefined,
  confirmation: confirmation === password ? undefined : 'Пароли не совпадают',
  phone: isPhoneNumber(phone) ? undefined : 'Введите номер телефона',
})

export const findConsentFaults = ({ generalConsent, healthConsent }: Account) => ({
  consents:
    generalConsent && healthConsent ? undefined : 'Без обоих согласий зарегистрироваться нельзя',
})

/** Both consents go by the wording of the first. */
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
