/*
 * Turns a submitted sign-up form into a client with an account, questionnaire answers and photos.
 * The schema checks the input and fills in what is missing; `register` then refuses repeated
 * attempts and links that no longer work before it stores anything. The use of the link and the
 * attempt's id are recorded last.
 */
import { randomUUID } from 'node:crypto'

import * as z from 'zod'

import { ONBOARDING_PHOTO_SLOTS, type OnboardingRegistration } from '@/domain/onboarding'
import { REGISTRATION_LIMITS } from '@/domain/registration'

import { problem } from '../api/http'
import { addClient, personFields } from '../clients/newClient'
import { accountFields, signUp } from '../clients/signUp'
import { noteQuestionnaire } from '../notifications/events'
import type { ClientRow } from '../people'
import { questionnaireResponses, registrationPhotos } from '../questionnaires/questionnaires'
import { table, type Row } from '../store'
import { onboardingLinks, refuseInvalid, type OnboardingLinkRow } from './links'
import { takePhotos } from './photos'
import { questionsOf } from './questions'

/** Ids of completed sign-ups, to recognise requests that are repeated after a lost answer. */
const registrations = table<Row>('registrations')

const answerText = z.string().max(REGISTRATION_LIMITS.answer, 'Ответ слишком длинный')
/**
 * Trimmed before the length is checked, so an entry of spaces alone is refused.
 */
const contraindication = z.string().trim().min(1).max(REGISTRATION_LIMITS.contraindications)

export const uploadAttemptId = z.uuid()
export const uploadSlot = z.literal(ONBOARDING_PHOTO_SLOTS)

/**
 * Unknown fields are refused. Missing optional ones become null or an empty list, so the code
 * below needs no checks for undefined.
 */
export const registration = z.strictObject({
  uploadAttemptId,
  ...personFields,
  lastName: personFields.lastName.default(null),
  age: personFields.age.default(null),
  height: personFields.height.default(null),
  startWeight: personFields.startWeight.default(null),
  ...accountFields,
  contraindications: z.array(contraindication).default([]),
  answers: z.array(z.strictObject({ questionId: z.string(), answerText })).default([]),
  photos: z
    .array(z.strictObject({ key: z.string(), poseId: z.literal([1, 2, 3]), uploadSlot }))
    .default([]),
})

/**
 * An attempt's id is stored only once its sign-up has gone through, so an attempt that failed can
 * be sent again under the same id.
 */
export function refuseRegistered(attemptId: string): void {
  if (registrations.get(attemptId)) {
    throw problem(409, { error_code: 'ClientUsers.AlreadyProvisioned' })
  }
}

/** Accepts answers to questions that the trainer has changed since, and doesn't require any answer. */
function keepAnswers(
  client: ClientRow,
  { questionnaireTemplateId }: OnboardingLinkRow,
  answers: NonNullable<OnboardingRegistration['answers']>,
): void {
  // Without answers there is neither a stored response nor a notification.
  if (answers.length === 0) return
  // The question's text is copied into the response, because its id stops matching once the
  // trainer rewords it. An answer whose question isn't found is kept without a text.
  const questions = questionsOf(questionnaireTemplateId)
  const response = questionnaireResponses.put({
    id: randomUUID(),
    clientId: client.id,
    submittedOnUtc: new Date().toISOString(),
    answers: answers.map(({ questionId, answerText }) => ({
      id: randomUUID(),
      questionText: questions.find(({ id }) => id === questionId)?.text,
      answerText,
    })),
  })
  noteQuestionnaire(client, response)
}

export function register(
  link: OnboardingLinkRow,
  { answers, photos, contraindications, ...entered }: z.output<typeof registration>,
): string {
  const { uploadAttemptId, firstName, lastName, age, height, startWeight, goalId, levelId } =
    entered
  refuseRegistered(uploadAttemptId) // before checking the link, which the first try may have used up
  refuseInvalid(link)

  const person = { firstName, lastName, age, height, startWeight, goalId, levelId }
  const client = addClient(link.trainerId, person, { contraindications })
  // `entered` still holds the account fields, since only the answers, photos and contraindications
  // were taken out of it.
  signUp(client, entered)
  keepAnswers(client, link, answers)
  // Throws if a photo isn't the one last kept in its slot for this attempt and link.
  const storageKeys = takePhotos({ linkId: link.id, uploadAttemptId }, photos)
  // The row shares the client's id, so a client has at most one, and none without photos.
  if (storageKeys.length > 0) registrationPhotos.put({ id: client.id, storageKeys })
  // Reached only if nothing above has thrown, so a refused sign-up doesn't count as a use of the
  // link.
  onboardingLinks.update(link.id, { usageCount: link.usageCount + 1 })
  registrations.put({ id: uploadAttemptId })
  return client.id
}
