/*
 * Checks the way from the request to delete up to the service: the exercise is marked, its usage
 * is read, the question is asked, and only a confirmation sends the deletion. The confirm dialog's
 * state is shared, so the tests read and answer the same question that the code under test has
 * opened.
 */
import { expect, test, vi } from 'vitest'

import { openScreen, startFakeService } from '@/testing/fakeService'
import { useConfirmDialog } from '@/ui/confirm'

import { squat } from '../exercise.fixture'
import { useExerciseDeletion } from './useExerciseDeletion'

const first = 'Упражнение «Присед» будет удалено навсегда.'
const inTemplates = 'Используется в 2 шаблонах — записи будут удалены.'
const inProgram = 'Используется в 1 активной программе — программы останутся без изменений.'

test.each([
  ['used', { templateCount: 2, activeProgramCount: 1 }, [first, inTemplates, inProgram]],
  ['unused', { templateCount: 0, activeProgramCount: 0 }, [first]],
  ['nobody knows', new Response(null, { status: 500 }), [first]],
])('the question says where the exercise is used: %s', async (_, usage, lines) => {
  const requests = await startFakeService(() => usage)
  const { result } = await openScreen(useExerciseDeletion)
  const { deletedIds, deleteExercise } = result
  const { options, isOpen, handleCancel, handleConfirm } = useConfirmDialog()

  const refused = deleteExercise(squat)
  // Marked at once, before the usage has been read.
  expect([...deletedIds]).toEqual(['squat'])
  await vi.waitFor(() => expect(isOpen.value).toBe(true))
  expect(options.value.description).toBe(lines.join('\n'))
  handleCancel()
  await refused
  // Refusing sends no deletion, and the mark is taken back.
  expect(requests).toEqual(['GET exercises/squat/usage'])
  expect([...deletedIds]).toEqual([])

  // Not awaited, since the promise waits for the answer given below.
  void deleteExercise(squat)
  await vi.waitFor(() => expect(isOpen.value).toBe(true))
  handleConfirm()
  await vi.waitFor(() => expect(requests.at(-1)).toBe('DELETE exercises/squat'))
})

test('a late answer does not put another question in the place of the one being read', async () => {
  // The promise's `resolve` is kept here, so that the test decides when the answer arrives.
  let answerLate = (_usage: object): void => {}
  const late = new Promise<object>((resolve) => (answerLate = resolve))
  // Only the usage of `squat` is held back; the second exercise gets its answer at once and so
  // asks first.
  await startFakeService(({ url }) => (url.includes('/squat/') ? late : {}))
  const { result } = await openScreen(useExerciseDeletion)
  const { deleteExercise } = result
  const { options, isOpen, handleCancel } = useConfirmDialog()
  const first = deleteExercise(squat)
  void deleteExercise({ ...squat, id: 'row', name: 'Тяга' })
  await vi.waitFor(() => expect(isOpen.value).toBe(true))
  answerLate({})
  // Ends although nobody answered a question about `squat`: the late call gives up while another
  // one is open.
  await first
  expect(options.value.description).toContain('«Тяга»')
  handleCancel()
})
