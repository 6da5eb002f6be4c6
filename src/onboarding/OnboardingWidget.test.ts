/*
 * Renders the widget in a browser against a fake service that answers with the shared `progress`;
 * the last test calls the checklist functions directly. Each widget test sets `progress` before
 * opening the widget, since the setup before each test doesn't reset it. One test changes it
 * midway to act as progress made elsewhere.
 */
import { focusManager, VueQueryPlugin } from '@tanstack/vue-query'
import { beforeEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'
import { createMemoryHistory, createRouter } from 'vue-router'

import { setErrorToaster } from '@/core/errorToast'
import { createAppQueryClient } from '@/core/queryClient'
import type { OnboardingProgress } from '@/domain/onboarding'
import { startFakeService } from '@/testing/fakeService'

import { buildOnboardingPhases, pickNextOnboardingStep } from './checklist/steps'
import OnboardingWidget from './OnboardingWidget.vue'

/** The service's answer; undefined: it fails. */
let progress: OnboardingProgress | undefined
/** Dismissing the widget succeeds on the service, but the answer is lost. */
let isLost: boolean

/**
 * Leaves out steps that the checklist has, such as 'program-assigned', and adds 'elsewhere', which
 * it doesn't have. Each done step makes 10 percent, so two give 20.
 */
const tellOf = (...done: string[]): OnboardingProgress => ({
  steps: ['profile', 'program', 'client', 'schedule', 'elsewhere'].map((key) => ({
    key,
    weight: 10,
    done: done.includes(key),
  })),
  progressPercent: 10 * done.length,
  isCompleted: false,
})

beforeEach(async () => {
  localStorage.clear()
  isLost = false
  await startFakeService(({ method }) => {
    if (method === 'POST' && progress) {
      // Stored before the error is thrown, so that a later read finds the onboarding completed
      // even though the answer was lost.
      progress = { ...progress, isCompleted: true }
      if (isLost) throw new TypeError('Failed to fetch')
    }
    return progress ?? new Response(null, { status: 500 })
  })
  // Vitest runs the returned function after each test.
  return () => void vi.unstubAllGlobals()
})

async function openWidget() {
  const component = { render: () => null }
  // The route matches any path, so the checklist's links resolve without the real pages.
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [{ path: '/:page(.*)', component }],
  })
  const queryClient = createAppQueryClient()
  const screen = await render(OnboardingWidget, {
    global: { plugins: [router, [VueQueryPlugin, { queryClient }]] },
  })
  // The query client is handed out so that a test can wait for its requests to end.
  return { ...screen, queryClient }
}

const button = (name: string | RegExp) => page.getByRole('button', { name })

test('the checklist leads on from what is done, and stays as it was left', async () => {
  progress = tellOf('profile')
  const { unmount } = await openWidget()
  await button('Развернуть онбординг: 10% завершено').click()
  await expect.element(page.getByText('Следующий шаг: создайте программу тренировок')).toBeVisible()
  await expect.element(button(/Подготовка/)).toHaveAttribute('aria-expanded', 'true')
  await expect.element(button(/Первый клиент/)).toHaveAttribute('aria-expanded', 'false')

  // Simulates a return from another tab, in which the step was completed.
  focusManager.setFocused(false)
  // Changed before the focus returns, because regaining focus is what makes the query ask again.
  progress = tellOf('profile', 'program')
  focusManager.setFocused(true)
  await expect
    .element(page.getByRole('link', { name: 'Добавить клиента →' }))
    .toHaveAttribute('href', '/clients/invite')
  await expect.element(button(/Первый клиент/)).toHaveAttribute('aria-expanded', 'true')
  // The first phase is complete by now but stays open: progress opens the next phase without
  // closing this one.
  await expect.element(button(/Подготовка/)).toHaveAttribute('aria-expanded', 'true')

  // Opened anew, the widget must remember that it was expanded, hence the button that collapses
  // it.
  await unmount()
  await openWidget()
  await expect.element(button('Свернуть онбординг')).toBeVisible()
})

test.each([false, true])('what is complete is put away for good, answer lost: %s', async (lost) => {
  const complain = vi.fn<(text: string) => void>()
  setErrorToaster(complain)
  isLost = lost
  // Only the percentage tells of completion here: no step is done and `isCompleted` is still
  // false.
  progress = { ...tellOf(), progressPercent: 100 }
  await openWidget()
  await button('Архивировать').click()
  await expect.element(page.getByText('Готово! Вы освоили Palvano.')).not.toBeInTheDocument()
  expect(complain).not.toHaveBeenCalled()
})

test('without an answer there is no checklist', async () => {
  progress = undefined
  const { queryClient, container } = await openWidget()
  // Until the request has ended, an empty container would prove nothing.
  await vi.waitFor(() => expect(queryClient.isFetching()).toBe(0))
  expect(container.textContent).toBe('')
})

test('steps that the service leaves out are open, those that it alone knows are not shown', () => {
  const known = tellOf('profile', 'program', 'client', 'schedule', 'elsewhere')
  const counts = buildOnboardingPhases(known).map(({ completedCount, totalCount }) => [
    completedCount,
    totalCount,
  ])
  // In the second phase 'client' and 'schedule' are done, while 'program-assigned' is missing in
  // the answer and counts as open: 2 of 3.
  expect(counts).toEqual([
    [2, 2],
    [2, 3],
    [0, 3],
  ])
  expect(pickNextOnboardingStep(known)).toMatchObject({ key: 'program-assigned', weight: 0 })
})
