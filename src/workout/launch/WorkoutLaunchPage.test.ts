import { VueQueryPlugin } from '@tanstack/vue-query'
import { createPinia } from 'pinia'
import { expect, test } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'
import { createMemoryHistory, createRouter } from 'vue-router'

import { createAppQueryClient } from '@/core/queryClient'
import { startFakeService } from '@/testing/fakeService'

import WorkoutLaunchPage from './WorkoutLaunchPage.vue'

test.each([
  ['a list that can not be loaded', '—', () => new Response(null, { status: 500 })],
  ['nobody to record', '0', () => ({ clients: [] })],
])('%s counts %s', async (_, figure, answer) => {
  await startFakeService(answer)
  const queryClient = createAppQueryClient()
  const routes = [{ path: '/', component: WorkoutLaunchPage }]
  const router = createRouter({ history: createMemoryHistory(), routes })
  await render(WorkoutLaunchPage, {
    global: { plugins: [createPinia(), router, [VueQueryPlugin, { queryClient }]] },
  })
  await expect.element(page.getByText(/Не удалось загрузить список|Нет активных/)).toBeVisible()
  const figures = page.getByRole('definition').elements()
  expect(figures.map(({ textContent }) => textContent)).toEqual([figure, figure, figure])
})
