/*
 * Checks that an answer being written to a client survives the panel being closed, and when its
 * controls appear, are enabled or take the focus. Each test opens its own result id, so that what
 * one test leaves behind does not show up in another. Closing and reopening the same id within a
 * test is what shows that something was kept.
 */
import { VueQueryPlugin } from '@tanstack/vue-query'
import { expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page, userEvent } from 'vitest/browser'

import { endIdentity } from '@/core/identityChange'
import { createAppQueryClient } from '@/core/queryClient'
import type { WorkoutFeedback } from '@/domain/workout'
import { startFakeStorage } from '@/testing/fakeStorage'
import { startFakeUploadService } from '@/testing/fakeUploadService'

import AnswerableResult from './AnswerableResult.vue'

/**
 * Exact, because a name otherwise also matches longer names that contain it.
 */
const button = (name: string) => page.getByRole('button', { name, exact: true })

/**
 * Every call gets a new query client, so nothing seen after reopening can come from the query
 * cache of the earlier panel.
 */
const open = (resultId: string, feedback: WorkoutFeedback | null = null) =>
  render(AnswerableResult, {
    props: { resultId, clientId: 'anna', feedback },
    global: { plugins: [[VueQueryPlugin, { queryClient: createAppQueryClient() }]] },
  })

// Sending is blocked while the recording runs and possible again once the upload has succeeded, so
// an answer cannot go out without its voice part.
test('what a trainer has spoken is neither left out of the answer nor lost with the panel', async () => {
  const { auth } = await startFakeUploadService()
  const uploads = startFakeStorage()
  const panel = await open('squat')
  await page.getByLabelText('Фидбек').fill('Послушайте')
  await button('Записать').click()
  await expect.element(button('Отправить фидбек')).toBeEnabled()
  await button('Начать запись').click()
  await expect.element(button('Остановить')).toBeVisible()
  await expect.element(button('Отправить фидбек')).toBeDisabled()
  // The panel goes away in the middle of recording, without pressing stop; what was spoken so far
  // must still be offered.
  await panel.unmount()

  await open('squat')
  await expect.element(page.getByText('Голосовая запись ещё не прикреплена')).toBeVisible()
  await button('Прикрепить').click()
  await vi.waitFor(() => expect(uploads).toHaveLength(1))
  // The fake storage leaves the upload pending until the test answers it.
  uploads[0]?.answer(204)
  await expect.element(button('Отправить фидбек')).toBeEnabled()
  auth.$dispose()
  vi.unstubAllGlobals()
})

test('an answer is one line until it is used, and whole as long as something is in it', async () => {
  const panel = await open('bench')
  const answer = page.getByLabelText('Фидбек')
  await expect.element(answer).toBeVisible()
  expect(page.getByRole('button').elements()).toEqual([])
  // Less than 48 pixels high stands for a single line of text.
  expect(answer.element().clientHeight).toBeLessThan(48)

  await answer.fill('Спина ровнее')
  // The buttons appear only once the field is used, and Tab has to reach the first of them
  // straight from the field.
  await userEvent.tab()
  await expect.element(button('Видео')).toHaveFocus()
  await panel.unmount()
  await open('bench')
  await expect.element(answer).toHaveValue('Спина ровнее')
  await expect.element(button('Отправить фидбек')).toBeEnabled()
})

// Opens the same result three times: with no answer given, with one that differs from the typed
// text, and with one equal to it. The typed text wins in the second case; in the third nothing is
// left to send, so the given answer is shown with its edit button.
test('what is typed outlives its page, until it is what was given', async () => {
  const { auth } = await startFakeUploadService()
  const openAnew = async (given: string | null) => {
    endIdentity() // clears everything that is only in memory
    return open('row', given === null ? null : { text: given })
  }
  const panel = await openAnew(null)
  await page.getByLabelText('Фидбек').fill('Локти ближе')
  await panel.unmount()
  const next = await openAnew('Ровно')
  await expect.element(page.getByLabelText('Фидбек')).toHaveValue('Локти ближе')
  await expect.element(button('Отмена')).toBeVisible()
  await next.unmount()
  await openAnew('Локти ближе')
  await expect.element(button('Изменить')).toBeVisible()
  auth.$dispose()
  vi.unstubAllGlobals()
})

// The pressed button gives way to the field and returns on cancelling; without moving the focus on
// purpose, a keyboard user would lose their place.
test('the focus stays with an answer that is changed', async () => {
  await open('press', { text: 'Ровно' })
  await button('Изменить').click()
  await expect.element(page.getByLabelText('Фидбек')).toHaveFocus()
  await button('Отмена').click()
  await expect.element(button('Изменить')).toHaveFocus()
})
