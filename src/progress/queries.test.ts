/*
 * Checks the queries and writes for progress against a fake service: which answer counts as no
 * data, which queries a write causes to be read again, and how a write is settled when its answer
 * was lost. Each test starts the service before it opens a screen, since the queries send their
 * requests on opening.
 */
import { expect, test, vi } from 'vitest'

import { openScreen, startFakeService } from '@/testing/fakeService'

import { useRecordWeight, useUploadProgressPhoto, useWeightTrend } from './queries'

test('a client without enough weighings has no trend, which is no error', async () => {
  await startFakeService(() => new Response(null, { status: 404 }))
  const { result: trend } = await openScreen(() => useWeightTrend('anna'))
  await vi.waitFor(() => expect(trend.isSuccess.value).toBe(true))
  expect(trend.data.value).toBeNull()
})

test('a new weight is read again on screens of any day, for that client alone', async () => {
  const requests = await startFakeService()
  const { result: weight } = await openScreen(() => {
    // This trend has a query scope of its own, while the write below names none; it must be read
    // again all the same.
    useWeightTrend('anna', 'Europe/Moscow:2027-01-01')
    useWeightTrend('ilya')
    return useRecordWeight()
  })
  await vi.waitFor(() => expect(requests).toHaveLength(2))
  // Forgets the two first readings, so that the count below covers only the write and what follows
  // from it.
  requests.length = 0
  await weight.mutateAsync({ clientId: 'anna', weight: 61.2, recordedDate: '2027-01-01' })
  await vi.waitFor(() => expect(requests).toContain('GET body-weights/trend?clientId=anna'))
  // The write and one trend; a third request would mean that the other client's trend was read
  // again too.
  expect(requests).toHaveLength(2)
})

test.each([
  ['arrived', 61.2, true],
  ['was lost on its way', 60, false],
])('a weight whose answer was lost is looked for: it %s', async (_, weight, isStored) => {
  // A 504 leaves open whether the weight was stored, so the list decides. In the second case it
  // has 60 for the same day instead of 61.2: a matching date alone isn't enough.
  await startFakeService(({ method }) => {
    if (method === 'POST') return new Response(null, { status: 504 })
    return [{ recordedDate: '2027-01-01', weight }]
  })
  const { result } = await openScreen(useRecordWeight)
  const weighing = { clientId: 'anna', weight: 61.2, recordedDate: '2027-01-01' }
  const outcome = result.mutateAsync(weighing).then(
    () => true,
    () => false,
  )
  expect(await outcome).toBe(isStored)
})

test.each([
  ['arrived', 'photos/second.jpg', true],
  ['was lost, while an earlier one of the same day had arrived', 'photos/first.jpg', false],
])('a photo whose answer was lost is looked for: it %s', async (_, storageKey, isStored) => {
  const taken = { poseId: 1, photoDate: '2027-01-01' }
  await startFakeService(({ method }) => {
    if (method === 'POST') return new Response(null, { status: 504 })
    // Pose and date are the same in both cases, so only the storage path tells the photos apart.
    // The list gives it inside a full URL with a query, while the upload names the bare path.
    return [{ id: 'photo', url: `https://storage.test/${storageKey}?signed`, ...taken }]
  })
  const { result } = await openScreen(useUploadProgressPhoto)
  const saving = result.mutateAsync({ clientId: 'anna', url: 'photos/second.jpg', ...taken })
  const outcome = await saving.then(
    () => true,
    () => false,
  )
  expect(outcome).toBe(isStored)
})
