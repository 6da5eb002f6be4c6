/*
 * Plays a service that stores a new questionnaire but loses the answer, and checks that the write
 * is not posted a second time.
 */
import { expect, test } from 'vitest'

import { openScreen, startFakeService } from '@/testing/fakeService'

import { useCreateQuestionnaireTemplate } from './queries'
import { createQuestion, toContent } from './templates/values'

test('a questionnaire whose answer was lost is created once, also one with blank options', async () => {
  // `toContent` filters the blank option out and sends `options: []`, while the number question
  // below has no `options` key at all.
  const choice = { ...createQuestion(), text: 'Опыт', typeId: 3, options: [' '] }
  const number = { ...createQuestion(), text: 'Возраст', typeId: 5 }
  const sent = toContent({ name: 'Старт', questions: [choice, number] })
  const stored = { ...sent, id: 'new', questions: sent.questions.toReversed() }
  let isStored = false
  const requests = await startFakeService(({ method, url }) => {
    if (method === 'POST') {
      isStored = true
      // Thrown after `isStored` is set: the record exists although the client sees a network
      // failure.
      throw new TypeError('Failed to fetch')
    }
    if (url.endsWith('/new')) return stored
    return isStored ? [{ id: 'new', name: 'Старт', questionCount: 2 }] : []
  })
  const { result: creation } = await openScreen(useCreateQuestionnaireTemplate)
  await creation.mutateAsync(sent)
  expect(requests.filter((request) => request.startsWith('POST'))).toHaveLength(1)
})
