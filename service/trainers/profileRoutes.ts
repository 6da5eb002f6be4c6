/*
 * Serves a trainer's own profile: names, avatar, onboarding tour, password and e-mail
 * confirmation. Each route takes the trainer from the sign-in, never from the path or body, so a
 * caller can change only their own data. The trainer's row holds the profile, the account's row
 * the password hash, and names are written to both. Changes answer 204 without a body.
 */
import * as z from 'zod'

import type { TrainerEmailStatus, TrainerProfile } from '@/domain/trainer'

import { accounts, hashPassword, passwordMatches } from '../accounts/accounts'
import { createRoutes, problem, readBody } from '../api/http'
import { signedInAccount, signedInTrainer } from '../api/people'
import { fileUrl } from '../api/request'
import { trainers } from '../people'
import { storageKey } from '../storage/keys'
import { checkFiles } from '../storage/uploads'
import { emailVerifications, isEmailVerified } from './settings'

/**
 * Trimming comes before the length checks, so a first name of spaces is refused. The last name may
 * be empty, but must be sent.
 */
const names = z.strictObject({
  firstName: z.string('Укажите имя').trim().min(1, 'Укажите имя').max(100, 'Имя слишком длинное'),
  lastName: z.string('Фамилия не читается').trim().max(100, 'Фамилия слишком длинная'),
})

/**
 * The current password has no length rule here; comparing it with the account's hash decides.
 */
const passwords = z.strictObject({
  currentPassword: z.string(),
  newPassword: z
    .string()
    .min(8, 'Новый пароль — не короче 8 символов')
    .max(200, 'Новый пароль слишком длинный'),
})

export const routes = createRoutes()

routes.get('/trainers/me', (context) => {
  const trainer = signedInTrainer(context)
  // Picks the fields one by one, so that accountId and the avatar's key stay out of the answer.
  const { id, firstName, lastName, email, avatarKey, onboardingTourCompleted } = trainer
  const avatarUrl = fileUrl(context, avatarKey)
  const profile: TrainerProfile = {
    id,
    firstName,
    lastName,
    email,
    avatarUrl,
    onboardingTourCompleted,
  }
  return context.json(profile)
})

routes.put('/trainers/me/profile', async (context) => {
  const { id, accountId } = signedInTrainer(context)
  const changes = await readBody(context, names)
  trainers.update(id, changes)
  accounts.update(accountId, changes) // so that new tokens contain the names
  return context.body(null, 204)
})

routes.put('/trainers/me/avatar', async (context) => {
  const { id } = signedInTrainer(context)
  // A null key isn't accepted here; removing the avatar has its own route below.
  const avatar = await readBody(context, z.strictObject({ avatarKey: storageKey }))
  checkFiles(context, [avatar.avatarKey], { categories: ['avatar'] })
  trainers.update(id, avatar)
  return context.body(null, 204)
})

routes.delete('/trainers/me/avatar', (context) => {
  trainers.update(signedInTrainer(context).id, { avatarKey: null })
  return context.body(null, 204)
})

routes.post('/trainers/me/onboarding-tour/complete', (context) => {
  trainers.update(signedInTrainer(context).id, { onboardingTourCompleted: true })
  return context.body(null, 204)
})

routes.put('/trainers/me/password', async (context) => {
  // Called only to require a trainer. The account is read separately because it holds the password
  // hash.
  signedInTrainer(context)
  const account = signedInAccount(context)
  const { currentPassword, newPassword } = await readBody(context, passwords)
  if (!passwordMatches(account, currentPassword)) {
    const description = 'Текущий пароль указан неверно'
    throw problem(400, { errors: [{ code: 'Password.Mismatch', description }] })
  }
  accounts.update(account.id, { passwordHash: hashPassword(newPassword) })
  return context.body(null, 204)
})

routes.get('/trainers/me/email-status', (context) => {
  const status: TrainerEmailStatus = {
    isVerified: isEmailVerified(signedInTrainer(context).accountId),
  }
  return context.json(status)
})

routes.post('/trainers/me/send-verification-email', (context) => {
  const { accountId } = signedInTrainer(context)
  // A confirmed address keeps its row: a new sentOnUtc would make it unconfirmed again until more
  // than 5,000 ms have passed. Repeating the request before that restarts the wait.
  if (!isEmailVerified(accountId)) {
    emailVerifications.put({ id: accountId, sentOnUtc: new Date().toISOString() })
  }
  return context.body(null, 204)
})
