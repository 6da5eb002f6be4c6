/*
 * Exercises the public sign-up API over plain HTTP, without opening a page, and checks through a
 * signed-in trainer what each request left behind. A registration object is built first, photos
 * are uploaded under its attempt id, and the storage keys that come back are sent along with the
 * final submission. Refusals are compared as a pair of status and error code. Some tests plant a
 * connection fault or restart the service, and a fault has to be planted before the request it is
 * meant to hit.
 */
import type { APIRequestContext } from '@playwright/test'

import type { Client, ClientPage } from '@/domain/client'
import type { ConsentPolicy } from '@/domain/consent'
import type { Invitation } from '@/domain/invitation'
import type { TrainerNotification } from '@/domain/notification'
import type {
  OnboardingLink,
  OnboardingRegistration,
  PublicOnboardingForm,
} from '@/domain/onboarding'
import type { QuestionnaireResponses } from '@/domain/questionnaire'

import { findClient, readBody, statusOf } from './support/answers'
import { expect } from './support/journey'
import type { Session } from './support/session'
import { test } from './support/signedIn'

/**
 * The default body of an upload. Content counts here, not just the label: other bytes sent under
 * the same name and type are answered with 415 in a test below.
 */
const PNG = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
  'base64',
)

const account = (name: string) => ({
  email: `${name}@mail.test`,
  password: 'Palvano-demo-1',
  phone: '+7 921 555-30-18',
  telegramUsername: `@${name}`,
  generalConsentGranted: true,
  healthDataConsentGranted: true,
  consentPolicyVersion: '1.0',
  consentTextHash: '',
})

/**
 * Each call draws a new uploadAttemptId. A test that uploads a photo must therefore keep the
 * object and submit that same one; calling `person('katya')` again gives the same email but
 * another attempt.
 */
const person = (name: string): OnboardingRegistration => ({
  uploadAttemptId: crypto.randomUUID(),
  firstName: 'Екатерина',
  lastName: 'Орлова',
  goalId: 2,
  levelId: 1,
  ...account(name),
})

const LINK = '/api/v1.0/public/onboarding'

/**
 * The promise is returned without being awaited, so a caller can expect a rejection from it or
 * hand it to a helper that reads the status.
 */
const submit = (request: APIRequestContext, code: string, data: OnboardingRegistration) =>
  request.post(`${LINK}/${code}/submit`, { data })

const upload = (
  request: APIRequestContext,
  code: string,
  { uploadAttemptId }: OnboardingRegistration,
  uploadSlot: number,
  buffer = PNG,
) => {
  // Name and type claim a PNG whatever the buffer holds, which lets a test send mislabelled
  // content.
  const file = { name: 'me.png', mimeType: 'image/png', buffer }
  const multipart = { uploadAttemptId, uploadSlot: String(uploadSlot), file }
  return request.post(`${LINK}/${code}/upload-photo`, { multipart })
}

/** Status and error code of a refusal. */
async function refusalOf(answer: ReturnType<typeof submit>): Promise<[number, string]> {
  const response = await answer
  // A refusal without an error_code yields undefined in second place, and the table of refused
  // registrations counts on that for three of its rows.
  return [response.status(), (await response.json()).error_code]
}

/**
 * One item per page is enough, because the number is read from totalCount and not from the items.
 */
const countClients = async (trainer: Session): Promise<number> =>
  (await readBody<ClientPage>(trainer.get('clients?pageSize=1'))).totalCount

test('whoever signs up by a link is on their card with all that they sent', async ({
  request,
  signIn,
}) => {
  const trainer = await signIn('trainer')
  const form = await readBody<PublicOnboardingForm>(request.get(`${LINK}/marina`))
  expect(form).toMatchObject({ isValid: true, trainerName: 'Марина Соболева' })
  expect(form.photoGuide?.referenceImageUrls).toHaveLength(3)

  const policy = await readBody<ConsentPolicy>(request.get('/api/v1.0/public/consent-policy'))
  // The consent version comes from the published policy here and overrides the fixed one from
  // `account`.
  const entered = { ...person('katya'), consentPolicyVersion: policy.clientGeneral.version }
  const first = await (await upload(request, 'marina', entered, 1)).text()
  // The same attempt and slot are used twice. The second upload replaces the first, whose key then
  // answers 404, so only the second key goes into the registration.
  const second = await (await upload(request, 'marina', entered, 1)).text()
  expect((await request.get(`/_storage/${first}`)).status()).toBe(404)
  const answers = (form.questions ?? []).map(({ id, text }) => ({
    questionId: id,
    answerText: `Ответ на «${text}»`,
  }))
  const photos = [{ key: second, poseId: 1, uploadSlot: 1 }]
  const contraindications = ['Левое колено']
  const registration = { ...entered, age: 31, contraindications, answers, photos }
  expect(await statusOf(submit(request, 'marina', registration))).toBe(201)

  const id = await findClient(trainer, { searchTerm: 'Екатерина Орлова' })
  expect(await readBody<Client>(trainer.get(`clients/${id}`))).toMatchObject({
    statusId: 2,
    hasClientAccount: true,
    age: 31,
    contraindications,
    telegramUsername: 'katya',
  })
  const told = await readBody<QuestionnaireResponses>(
    trainer.get(`questionnaires/responses/client/${id}`),
  )
  // An exact one-item list: a leftover of the replaced photo would make this fail.
  expect(told.onboardingPhotoUrls).toEqual([expect.stringContaining(second)])
  expect(told.responses[0]?.answers).toEqual(
    (form.questions ?? []).map(({ text }) =>
      expect.objectContaining({ questionText: text, answerText: `Ответ на «${text}»` }),
    ),
  )
  const news = await readBody<TrainerNotification[]>(trainer.get('notifications/unread?limit=1'))
  expect(news).toEqual([expect.objectContaining({ title: 'Новый клиент', relatedClientId: id })])
})

test('a registration that comes again makes no second account, also by a link used up by it', async ({
  request,
  signIn,
}) => {
  const trainer = await signIn('trainer')
  const link = await readBody<OnboardingLink>(
    trainer.post('onboarding-links', { maxUses: 1, expiryDays: 7 }),
  )
  const before = await countClients(trainer)
  const path = `${LINK}/${link.code}/submit`
  // The connection is dropped once, after the service has done its work. The sender sees a failure
  // although the account exists, which the count further down confirms.
  await request.post('/_control/faults', { data: { path, drop: 'after', times: 1 } })
  const entered = person('katya')
  await expect(submit(request, link.code, entered)).rejects.toThrow()

  const provisioned = [409, 'ClientUsers.AlreadyProvisioned']
  expect(await refusalOf(submit(request, link.code, entered))).toEqual(provisioned)
  // Only the email differs; the attempt id stays, and the answer is still that the account exists.
  const corrected = { ...entered, email: 'katya.orlova@mail.test' }
  expect(await refusalOf(submit(request, link.code, corrected))).toEqual(provisioned)
  expect(await countClients(trainer)).toBe(before + 1)

  // The link allows one use, and katya has taken it. Her repeats were told about the existing
  // account and not about the limit, so a repeat has to be recognised before uses are counted.
  const late = await refusalOf(submit(request, link.code, person('olga')))
  expect(late).toEqual([409, 'OnboardingLinks.UsageLimitReached'])
})

test('links that no longer work take nobody, and say why', async ({ request, signIn }) => {
  for (const [code, status, error] of [
    ['marina-full', 409, 'OnboardingLinks.UsageLimitReached'],
    ['marina-late', 410, 'OnboardingLinks.Expired'],
    ['marina-off', 410, 'OnboardingLinks.NotValid'],
  ] as const) {
    const form = await readBody<PublicOnboardingForm>(request.get(`${LINK}/${code}`))
    // A link that has stopped working still returns a form, marked invalid and emptied; refusals
    // start with sending. An unknown code, by contrast, is refused when the form is read.
    expect(form).toMatchObject({ isValid: false, questions: [], photoGuide: null })
    expect(await refusalOf(submit(request, code, person('katya')))).toEqual([status, error])
    expect(await refusalOf(upload(request, code, person('katya'), 1))).toEqual([status, error])
  }
  const unknown = [404, 'OnboardingLinks.NotFoundByCode']
  expect(await refusalOf(request.get(`${LINK}/nobody`))).toEqual(unknown)

  // the link is deactivated while the form is open
  const trainer = await signIn('trainer2')
  // The first link in this trainer's list has to be the one with the code "timur", which is
  // submitted to below.
  const [link] = await readBody<OnboardingLink[]>(trainer.get('onboarding-links'))
  // Another trainer's attempt comes first, while the link still exists, so the 404 is about
  // ownership.
  expect(await statusOf((await signIn('trainer')).delete(`onboarding-links/${link?.id}`))).toBe(404)
  await trainer.delete(`onboarding-links/${link?.id}`)
  const refusal = await refusalOf(submit(request, 'timur', person('katya')))
  expect(refusal).toEqual([410, 'OnboardingLinks.NotValid'])
})

test('what is refused leaves neither account nor client', async ({ request, signIn }) => {
  const trainer = await signIn('trainer')
  const before = await countClients(trainer)
  const entered = person('katya')
  const key = await (await upload(request, 'marina', entered, 2)).text()
  // The key belongs to the attempt in `entered`. In the loop `person` makes a new attempt id, so
  // the same photo is refused there and accepted at the end.
  const notMine = [{ key, poseId: 1, uploadSlot: 2 }]
  for (const [changes, status, error] of [
    [{ password: 'palvano-demo' }, 400, 'ClientUsers.PasswordPolicyNotMet'],
    [{ email: 'Client@palvano.test' }, 409, 'ClientUsers.EmailAlreadyTaken'],
    [{ healthDataConsentGranted: false }, 400, undefined],
    [{ age: 7 }, 400, undefined],
    [{ photos: notMine }, 400, undefined],
  ] as const) {
    const refused = { ...person('katya'), ...changes, photos: [...(changes.photos ?? [])] }
    expect(await refusalOf(submit(request, 'marina', refused))).toEqual([status, error])
  }
  expect(await countClients(trainer)).toBe(before)
  // The email and the photo still work after five refusals, so none of them reserved the address
  // or used up the key.
  expect(await statusOf(submit(request, 'marina', { ...entered, photos: notMine }))).toBe(201)

  const gif = Buffer.from('GIF89a, whatever its name says')
  expect((await upload(request, 'marina', person('olga'), 1, gif)).status()).toBe(415)
})

test('photos of people who never signed up are gone after a day', async ({ request, service }) => {
  const left = await (await upload(request, 'marina', person('olga'), 1)).text()
  const entered = person('katya')
  const key = await (await upload(request, 'marina', entered, 1)).text()
  await submit(request, 'marina', { ...entered, photos: [{ key, poseId: 1, uploadSlot: 1 }] })

  await service.restart('SIGTERM', 2)
  // Removal is awaited by polling. The submitted photo is checked only after the abandoned one is
  // gone, so its 200 shows that it outlived the cleaning.
  await expect.poll(async () => (await request.get(`/_storage/${left}`)).status()).toBe(404)
  expect((await request.get(`/_storage/${key}`)).status()).toBe(200)
  await service.restart('SIGTERM')
})

test('an invitation gives its client one account', async ({ request, signIn }) => {
  const path = '/api/v1.0/public/invitations'
  const trainer = await signIn('trainer')
  const before = await countClients(trainer)
  const opened = await readBody(request.get(`${path}/polina`))
  expect(opened).toMatchObject({ isValid: true, clientFirstName: 'Полина' })

  await request.post('/_control/faults', { data: { path: '*/accept', drop: 'after', times: 1 } })
  const accept = (code: string) =>
    request.post(`${path}/${code}/accept`, { data: account('polina.new') })
  // The answer is lost but the acceptance counts: the next attempt is told that the invitation is
  // used.
  await expect(accept('polina')).rejects.toThrow()

  const used = [410, 'Invitations.AlreadyAccepted']
  expect(await refusalOf(accept('polina'))).toEqual(used)
  expect(await refusalOf(request.get(`${path}/polina`))).toEqual(used)
  // The client was on the trainer's list before accepting, so the account joins an existing card
  // and the count stays.
  expect(await countClients(trainer)).toBe(before)
  const id = await findClient(trainer, { searchTerm: 'Полина' })
  const client = await readBody<Client>(trainer.get(`clients/${id}`))
  expect(client).toMatchObject({ hasClientAccount: true, email: 'polina.new@mail.test' })
  const invitation = await readBody<Invitation>(trainer.get(`invitations/client/${id}`))
  expect(invitation.statusId).toBe(2)

  // An expired invitation can still be read and says it is invalid, while a used one is refused
  // with 410 on reading.
  expect(await readBody(request.get(`${path}/zhanna`))).toMatchObject({ isValid: false })
  expect(await refusalOf(accept('zhanna'))).toEqual([410, 'Invitations.AlreadyExpired'])
  expect(await refusalOf(accept('nobody'))).toEqual([404, 'Invitations.NotFound'])
})

test('passwords are not kept in the log of requests', async ({ request }) => {
  await submit(request, 'marina', person('katya'))
  const log = await (await request.get('/_control/requests?path=*/submit')).text()
  // Finding the first name proves that the body was logged at all; without it, the missing
  // password would prove nothing.
  expect(log).toContain('Екатерина')
  expect(log).not.toContain(person('katya').password)
})
