/*
 * Turns failures of public requests into errors whose message can be shown to the user. Each
 * failure first passes through toPublicRequestError, which drops the original error with the
 * secret code and entered data; the text is then chosen by error code, by status, or as a general
 * one. Photo uploads get these texts just when the reason would stop the registration too.
 */
import { ApiError } from '@/core/errors'
import { findRow } from '@/domain/labels'

import { PublicCapabilityRequestError, toPublicRequestError } from './publicRequestErrors'

/** Messages by the service's error code. */
export const REGISTRATION_ERROR_MESSAGES: Readonly<Record<string, string>> = {
  'ClientUsers.PasswordPolicyNotMet':
    'Пароль не принят. Используйте минимум 8 символов, заглавную букву и цифру. Пароль не должен совпадать с email.',
  'ClientUsers.EmailAlreadyTaken':
    'Этот email уже зарегистрирован. Войдите в существующий аккаунт или укажите другой email.',
  'ClientUsers.AlreadyProvisioned':
    'У вас уже есть аккаунт. Войдите с email и паролем, указанными при регистрации.',
  'Invitations.AlreadyAccepted': 'Это приглашение уже принято. Попробуйте войти в свой аккаунт.',
  'Invitations.AlreadyExpired':
    'Срок действия приглашения истёк. Попросите тренера прислать новую ссылку.',
  'Invitations.NotFound': 'Приглашение не найдено. Попросите тренера прислать новую ссылку.',
  'Invitations.NotGenerated':
    'Приглашение больше недействительно. Попросите тренера прислать новую ссылку.',
  'IdentityProvisioning.Busy':
    'Регистрация уже выполняется. Подождите несколько секунд и повторите попытку.',
  'OnboardingLinks.Expired': 'Срок действия ссылки истёк. Попросите тренера прислать новую ссылку.',
  'OnboardingLinks.NotValid':
    'Ссылка больше недействительна. Попросите тренера прислать новую ссылку.',
  'OnboardingLinks.NotFoundByCode': 'Ссылка не найдена. Попросите тренера прислать новую ссылку.',
  'OnboardingLinks.UsageLimitReached':
    'По этой ссылке больше нельзя зарегистрироваться. Попросите тренера прислать новую.',
}

const GONE = 'Ссылка больше недействительна. Попросите тренера прислать новую.'

/**
 * Used when the error code is missing or has no message. Other 4xx statuses, such as 422, get
 * NOT_ACCEPTED.
 */
const MESSAGES_BY_STATUS: Readonly<Record<number, string>> = {
  404: GONE,
  409: 'Не удалось завершить регистрацию: данные конфликтуют с существующим аккаунтом или приглашением. Попробуйте войти или обратитесь к тренеру.',
  410: GONE,
  429: 'Слишком много попыток. Подождите немного и попробуйте снова.',
}

const NOT_ACCEPTED =
  'Не удалось принять данные регистрации. Проверьте заполненные поля. Если ошибка повторяется, обратитесь к тренеру.'

/**
 * Indexing the table directly would find inherited members for a code such as 'toString'.
 */
const findMessage = (code = ''): string | undefined => findRow(REGISTRATION_ERROR_MESSAGES, code)

/** Converts the failure of a registration to an error with a message for the user. */
export function toRegistrationSubmitError(failure: unknown): Error {
  const error = toPublicRequestError(failure)
  // Aborts and unknown outcomes pass unchanged, as a refusal would wrongly say that no account was
  // created. A 408 leaves here, although it is a 4xx.
  if (!(error instanceof PublicCapabilityRequestError) || error.outcomeUnknown) return error
  const { status, errorCode } = error
  // A 500, for example, stays without a message, so useSignUp shows the form's default one.
  if (status === null || status < 400 || status >= 500) return error
  // The most exact text wins: a 409 with 'OnboardingLinks.UsageLimitReached' gets the text for
  // that code, a 409 with an unlisted code the one about conflicts.
  const detail = findMessage(errorCode) ?? findRow(MESSAGES_BY_STATUS, status) ?? NOT_ACCEPTED
  const title = 'Регистрация не завершена'
  // The status is kept, so isPublicLinkRejected still recognises a 404 or 410.
  return new ApiError(status, { type: 'about:blank', title, status, detail })
}

/** Converts a failed photo upload; explains reasons for which the registration would fail too. */
export function toPhotoUploadError(failure: unknown): Error {
  const error = toPublicRequestError(failure)
  if (!(error instanceof PublicCapabilityRequestError)) return error
  // A bare 410 doesn't count here; it needs a listed code.
  const concernsAll = findMessage(error.errorCode) !== undefined || error.status === 429
  // Passes the original failure, because a second conversion would lose the error code: it is read
  // from an ApiError only.
  return concernsAll ? toRegistrationSubmitError(failure) : error
}
