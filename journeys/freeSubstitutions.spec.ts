/*
 * Checks the service's rules for a client's free substitution through direct requests, without a
 * page. The steps form one chain on shared data: refusals first, then one accepted submission, its
 * repetition, its deletion and what remains afterwards. All requests start from the same
 * `submission` object, whose operation id is created once, so a plain `submit()` is always a
 * repeat of the same operation. Reordering the steps would change what later ones find.
 */
import { expect } from '@playwright/test'

import type { ExercisePage, SystemExercise } from '@/domain/exercise'
import type { AssignedProgram } from '@/domain/program'
import { emptySet, type WorkoutResult } from '@/domain/workout'

import { readBody, statusOf } from './support/answers'
import { test } from './support/signedIn'

const RESULTS = 'my/workout-results'

test('a client’s free substitution is done once, by the program’s leave', async ({ signIn }) => {
  const client = await signIn('client')
  const trainer = await signIn('trainer')
  const programs = await readBody<AssignedProgram[]>(client.get('my/program'))
  const programId = programs.find(({ status }) => status === 'Active')?.id ?? ''
  const { trainingDays, concurrencyVersion } = await readBody<AssignedProgram>(
    client.get(`my/program/${programId}`),
  )
  const [day] = trainingDays
  // A missing list and an empty one both count as no approved substitutions. Such an entry may be
  // replaced freely, while the guided one below must be refused.
  const free = day?.exercises.find((entry) => !entry.allowedSubstitutions?.length)
  const guided = day?.exercises.find((entry) => entry.allowedSubstitutions?.length)
  const ids = { programId, trainingDayId: day?.id ?? '' }
  const { items } = await readBody<ExercisePage<SystemExercise>>(
    trainer.get('system-exercises?page=1&pageSize=1&searchTerm=Планка'),
  )
  // The fixed past date lets `readResults` pick out this test's results, and it reappears as "1
  // марта" in the trainer's notification. The set carries a hold of 60 seconds, which the stored
  // result must give back.
  const submission = {
    ...ids,
    exerciseEntryId: free?.id,
    exerciseSource: 'System',
    exerciseId: items[0]?.id,
    completionMode: 'Manual',
    sets: [{ ...emptySet(1), holdSeconds: 60 }],
    substitutionReason: 'Занято',
    isDeload: false,
    deloadReasonId: null,
    recordedDate: '2021-03-01',
    operationId: crypto.randomUUID(),
    clientCapturedAtUtc: new Date().toISOString(),
  }
  // The changes are spread last and so win over the base. Passing a new `operationId` gives a
  // separate operation with otherwise the same content.
  const submit = (changes = {}) =>
    client.post(`${RESULTS}/ad-hoc-substitution`, { ...submission, ...changes })
  const refusalOf = async (changes = {}) => (await (await submit(changes)).json()).error_code
  // The caller must supply the current version. If the program was read with version 3, the first
  // call sends 3 and the next one has to send 4.
  const allow = (allowClientAdHocSubstitutions: boolean, version: number) =>
    trainer.put(`programs/${programId}/client-substitution-policy`, {
      allowClientAdHocSubstitutions,
      concurrencyVersion: version,
    })
  const readState = async () =>
    (
      await readBody<{ state: string }>(
        client.get(`${RESULTS}/operations/${submission.operationId}`),
      )
    ).state
  // The query names only the program and the training day, so results from other dates are
  // filtered out here.
  const readResults = async () => {
    const path = `${RESULTS}/day-results?${new URLSearchParams(ids)}`
    const results = await readBody<WorkoutResult[]>(client.get(path))
    return results.filter(({ recordedDate }) => recordedDate === submission.recordedDate)
  }

  // Permission is checked with a submission that is otherwise valid; it is accepted unchanged
  // further down, once the policy allows it.
  await allow(false, concurrencyVersion)
  expect(await refusalOf()).toBe('WorkoutResults.ClientAdHocSubstitutionsDisabled')
  await allow(true, concurrencyVersion + 1)
  expect(await refusalOf({ exerciseEntryId: guided?.id })).toBe(
    'WorkoutResults.ApprovedSubstitutionsAvailable',
  )
  expect(await refusalOf({ exerciseEntryId: 'gone' })).toBe(
    'AssignedPrograms.ExerciseEntryNotFound',
  )
  expect(await refusalOf({ programId: 'gone' })).toBe('AssignedPrograms.NotFound')
  const operation = `${RESULTS}/operations/${submission.operationId}`
  // Every refused attempt above carried this operation id, yet no operation is known under it. A
  // refusal therefore does not use up the id.
  expect(await statusOf(client.get(operation))).toBe(404)

  const resultId = await readBody<string>(submit())
  // Repeating the operation returns the id of the existing result. The next line sends the same
  // exercise and date under a new operation id, which is a conflict and not a repeat.
  expect(await readBody<string>(submit())).toBe(resultId)
  expect(await statusOf(submit({ operationId: crypto.randomUUID() }))).toBe(409)
  expect(await readResults()).toMatchObject([
    {
      id: resultId,
      status: 'Substituted',
      substitutionOrigin: 'ClientAdHoc',
      performedExerciseSource: 'System',
      performedExercise: { exerciseId: submission.exerciseId },
      substitutionReason: 'Занято',
      sets: [{ holdSeconds: 60 }],
    },
  ])
  expect(await readState()).toBe('Applied')
  // The answer is searched as plain text, so the day name and date may stand in any of the five
  // notifications requested.
  const readNews = async () => (await trainer.get('notifications?page=1&pageSize=5')).text()
  expect(await readNews()).toContain(`«${day?.name}», 1 марта`)

  // Deleting the result also withdraws the trainer's notification. The operation itself stays
  // known as deleted, so a late repeat of the old request gets 409 and cannot bring the result
  // back.
  expect(await statusOf(client.delete(`${RESULTS}/${resultId}`))).toBe(204)
  expect(await readResults()).toEqual([])
  expect(await readNews()).not.toContain(`«${day?.name}», 1 марта`)
  expect(await readState()).toBe('Deleted')
  expect(await statusOf(submit())).toBe(409)
  // The exercise is deleted while the client is training.
  await trainer.delete(`programs/${programId}/days/${day?.id}/exercises/${free?.id}`)
  // An entry that has been deleted from the program is still accepted, unlike the unknown id
  // "gone" above, so a client in the middle of a workout does not lose the result.
  expect(await statusOf(submit({ operationId: crypto.randomUUID() }))).toBe(201)
})
