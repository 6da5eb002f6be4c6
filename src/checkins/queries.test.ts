/*
 * Runs the check-in queries and mutations against a fake service and checks what they do to the
 * query cache and which requests they send. A test opens a screen with the hooks it needs, fills
 * the cache or prepares the answers, runs a mutation or a refetch, and then looks at the cached
 * data, the recorded requests or the outcome. Some cached counts are larger than the lists beside
 * them, which shows that counts are lowered and not derived from the lists.
 */
import { afterEach, describe, expect, test, vi } from 'vitest'

import { setErrorToaster } from '@/core/errorToast'
import { queryKeys } from '@/core/queryKeys'
import { useMeasurements } from '@/measurements/queries'
import { openScreen, startFakeService } from '@/testing/fakeService'

import {
  useGiveCheckinFeedback,
  useMyCheckin,
  useSubmitCheckin,
  useSubmitMyCheckin,
} from './queries'
import { useSeenFeedback } from './useSeenFeedback'

const { my } = queryKeys

afterEach(() => void vi.unstubAllGlobals())

// Expects three reads: one when the screen opens, one right after the submission, and one after a
// delay. At 11 seconds there are still two, and the third starts within the next second.
test('progress is read again when the service has taken a check-in over', async () => {
  const requests = await startFakeService()
  const { result: checkin, queryClient } = await openScreen(() => {
    // Keeps a measurements query in use on the screen, so that there is progress to read again.
    useMeasurements('anna')
    return useSubmitCheckin()
  })
  const countReads = () => requests.filter((request) => request.startsWith('GET')).length
  await vi.waitFor(() => expect(countReads()).toBe(1))
  // Faked only after the first read has been counted, and only for timeouts; the rest of the clock
  // stays real.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  await checkin.mutateAsync({ id: 'weekly', data: { weight: 61.2 } })
  // Wait for the answer first: advancing the clock would also trigger the request's timeout.
  await vi.waitFor(() => expect(queryClient.isFetching()).toBe(0))
  await vi.advanceTimersByTimeAsync(11_000)
  expect(countReads()).toBe(2)
  await vi.advanceTimersByTimeAsync(1000)
  vi.useRealTimers()
  await vi.waitFor(() => expect(countReads()).toBe(3))
})

describe('a sent check-in', () => {
  const sent = {
    weight: 72.5,
    measurements: [{ measurementPointId: 2, value: 81.5 }],
    photos: [{ url: 'photos/1', poseId: 1 }],
    answers: [{ questionId: 'sleep', answerText: ' 9' }],
    videos: null,
  }
  // The same check-in as the service returns it: with a signed photo address, a trimmed answer and
  // an empty list in place of null. None of these differences may make it look like somebody
  // else's.
  const kept = {
    ...sent,
    photos: [{ url: 'https://storage/photos/1?signed', poseId: 1 }],
    answers: [{ questionId: 'sleep', answerText: '9' }],
    videos: [],
  }
  // Rejects as `fetch` does on a network failure, which doesn't tell whether the request has
  // arrived.
  const lost = () => Promise.reject(new TypeError('Failed to fetch'))
  const closed = () => Response.json({ detail: 'Этот чек-ин уже закрыт' }, { status: 409 })

  // After a failed submission, the check-in that the service holds decides. In the last row its
  // weight is 80 where 72.5 was sent, so the conflict remains a failure.
  test.each([
    ['whose answer was lost counts as sent', lost, kept, true],
    ['that an earlier try has closed counts as sent', closed, kept, true],
    ['that never arrived has failed', lost, null, false],
    ['that somebody else has filled in has failed', closed, { ...kept, weight: 80 }, false],
  ])('%s', async (_, answerSending, data, isSent) => {
    // Only the submission gets the prepared failure; reads return the check-in with the row's
    // data.
    await startFakeService(({ method }) => (method === 'POST' ? answerSending() : { data }))
    const { result: submission } = await openScreen(useSubmitMyCheckin)
    const sending = submission.mutateAsync({ id: 'weekly', data: sent })
    expect(
      await sending.then(
        () => true,
        () => false,
      ),
    ).toBe(isSent)
  })

  test('is no task any more, on the home page and at the bell', async () => {
    await startFakeService()
    const { result: submission, queryClient } = await openScreen(useSubmitMyCheckin)
    // Only the task whose entity id is that of the check-in may go. The badge also counts other
    // things, so it drops from 5 to 4 and not to the number of remaining tasks.
    queryClient.setQueryData(my.notificationCenter(), {
      actions: [{ relatedEntityId: 'weekly' }, { relatedEntityId: 'monthly' }],
      actionCount: 2,
      badgeCount: 5,
    })
    queryClient.setQueryData(my.dashboard('today'), { pendingCheckin: { checkInId: 'weekly' } })
    await submission.mutateAsync({ id: 'weekly', data: sent })
    expect(queryClient.getQueryData(my.notificationCenter())).toMatchObject({
      actions: [{ relatedEntityId: 'monthly' }],
      actionCount: 1,
      badgeCount: 4,
    })
    expect(queryClient.getQueryData(my.dashboard('today'))).toEqual({ pendingCheckin: null })
  })
})

test('an answered check-in waits no longer, before the start page is read again', async () => {
  await startFakeService()
  const { result: feedback, queryClient } = await openScreen(useGiveCheckinFeedback)
  const today = queryKeys.dashboard.summary('today')
  // The list holds two of nine waiting check-ins. Both counts must therefore become 8, while one
  // list entry remains.
  queryClient.setQueryData(today, {
    overview: { pendingCheckIns: 9 },
    pendingCheckIns: [{ checkInId: 'weekly' }, { checkInId: 'monthly' }],
    pendingCheckInsCount: 9,
  })
  await feedback.mutateAsync({ id: 'weekly', data: { text: 'Супер' } })
  expect(queryClient.getQueryData(today)).toEqual({
    overview: { pendingCheckIns: 8 },
    pendingCheckIns: [{ checkInId: 'monthly' }],
    pendingCheckInsCount: 8,
  })
})

// `viewedOnUtc` stays null in each reading, so the data never says that the mark has succeeded.
// The hook itself has to remember it.
test('an answer is marked as seen, quietly and once; after a failure by its next reading', async () => {
  const feedback = { text: 'Супер', givenOnUtc: '2026-04-13T09:00:00Z', viewedOnUtc: null }
  // Holds a single failure: the first mark gets the 500, and for later ones `shift` returns
  // undefined.
  const answers = [new Response(null, { status: 500 })]
  const requests = await startFakeService(({ method }) =>
    method === 'POST' ? answers.shift() : { id: 'weekly', feedback },
  )
  const toasts: string[] = []
  setErrorToaster((text) => toasts.push(text))
  const { result: checkin } = await openScreen(() => {
    const query = useMyCheckin('weekly')
    useSeenFeedback(query)
    return query
  })
  const marks = () => requests.filter((request) => request.startsWith('POST'))
  await vi.waitFor(() => expect(marks()).toHaveLength(1))
  // The failed mark isn't repeated by itself; this reading brings the second attempt.
  await checkin.refetch()
  await vi.waitFor(() => expect(marks()).toHaveLength(2))
  // A changed text makes the next reading deliver new data, which still must not cause a third
  // mark.
  feedback.text = 'Супер!'
  await checkin.refetch()
  expect(marks()).toEqual(Array(2).fill('POST my/check-ins/weekly/view-feedback'))
  expect(toasts).toEqual([])
})
