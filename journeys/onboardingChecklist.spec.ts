/*
 * Follows the trainer's onboarding progress through the API alone, with no page. The first test
 * takes a new trainer through registration, an avatar and a link, and reads the progress in
 * between. The second compares two prepared accounts in different states.
 */
import { expect } from '@playwright/test'

import type { OnboardingProgress } from '@/domain/onboarding'

import { readBody } from './support/answers'
import { test } from './support/signedIn'
import { uploadFile } from './support/uploadFile'

test('the checklist follows what a trainer does, without the demo client', async ({ signIn }) => {
  const trainer = await signIn('new')
  await trainer.post('trainers/register-self')
  const progress = () => readBody<OnboardingProgress>(trainer.get('onboarding/progress'))
  // Keys stay in the order of the answer, and toEqual compares order too, so 'profile' has to come
  // before 'client'.
  const done = async () =>
    (await progress()).steps.filter((step) => step.done).map(({ key }) => key)
  expect(await progress()).toMatchObject({ progressPercent: 0, isCompleted: false })

  await trainer.put('trainers/me/avatar', {
    avatarKey: await uploadFile(trainer, 'avatar'),
  })
  await trainer.post('onboarding-links', { expiryDays: 7 })
  expect(await done()).toEqual(['profile', 'client'])

  await trainer.post('onboarding/complete')
  // Completing is separate from progress: the flag turns true while the percentage stays at 25.
  expect(await progress()).toMatchObject({ progressPercent: 25, isCompleted: true })
})

test('one trainer has put the checklist away, the other is halfway', async ({ signIn }) => {
  const read = async (name: string) =>
    readBody<OnboardingProgress>((await signIn(name)).get('onboarding/progress'))
  expect(await read('trainer')).toMatchObject({ progressPercent: 100, isCompleted: true })
  expect(await read('trainer2')).toMatchObject({ progressPercent: 50, isCompleted: false })
})
