/*
 * Validates the fields of a sign-up and turns an existing client row into a client with an
 * account. The password rules and the email's uniqueness are checked first, so a refusal leaves
 * nothing written. Then the account is created, the client is linked to it, consents are recorded,
 * and the trainer is told last.
 */
import { randomUUID } from 'node:crypto'

import * as z from 'zod'

import { ClientStatus } from '@/domain/client'
import {
  isEmailAddress,
  isPhoneNumber,
  type NewClientAccount,
  REGISTRATION_LIMITS,
  validateRegistrationPassword,
} from '@/domain/registration'

import { accounts, findAccount, hashPassword } from '../accounts/accounts'
import { problem } from '../api/http'
import { CONSENT_TYPES, grantConsent } from '../consents/consents'
import { tellOfRegistration } from '../notifications/events'
import { clients, type ClientRow } from '../people'

/**
 * Only `true` passes: a consent that is false or missing stops the sign-up.
 */
const consent = z.literal(true, 'Без согласия регистрация невозможна')

/** Fields of every sign-up with a trainer. The password is checked separately, with its own error. */
export const accountFields = {
  email: z
    .string('Укажите email')
    .trim()
    .max(REGISTRATION_LIMITS.email, 'Email слишком длинный')
    .refine(isEmailAddress, 'Проверьте email'),
  password: z
    .string('Придумайте пароль')
    .max(REGISTRATION_LIMITS.password, 'Пароль слишком длинный'),
  phone: z
    .string('Укажите телефон')
    .trim()
    .max(REGISTRATION_LIMITS.phone, 'Телефон слишком длинный')
    .refine(isPhoneNumber, 'Проверьте телефон'),
  telegramUsername: z
    .string()
    .trim()
    .max(REGISTRATION_LIMITS.telegramUsername, 'Имя в Telegram слишком длинное')
    .optional(),
  generalConsentGranted: consent,
  healthDataConsentGranted: consent,
  consentPolicyVersion: z.string().max(20),
  consentTextHash: z.string().max(128),
}

/** Creates the client's account, and notifies the trainer. */
export function signUp(client: ClientRow, entered: NewClientAccount): void {
  const { email, password, phone, telegramUsername = '', consentPolicyVersion } = entered
  // A result here means that the password was refused. The email is passed along because the rules
  // take it into account.
  if (validateRegistrationPassword(password, email)) {
    throw problem(400, { error_code: 'ClientUsers.PasswordPolicyNotMet' })
  }
  if (findAccount(email)) throw problem(409, { error_code: 'ClientUsers.EmailAlreadyTaken' })

  const { firstName, lastName, statusId } = client
  // The account comes before the client's update, which stores its new id.
  const account = accounts.put({
    id: randomUUID(),
    email,
    passwordHash: hashPassword(password),
    firstName,
    lastName: lastName ?? '',
    isClient: true,
  })
  const registered = clients.update(client.id, {
    accountId: account.id,
    email,
    phone,
    telegramUsername: telegramUsername.replace(/^@/, '') || null,
    statusId: statusId === ClientStatus.Invited ? ClientStatus.Registered : statusId,
  })
  for (const type of CONSENT_TYPES) grantConsent(client.id, type, consentPolicyVersion)
  // The updated row is passed on, since `client` may still hold the values from before the
  // sign-up.
  tellOfRegistration(registered)
}
