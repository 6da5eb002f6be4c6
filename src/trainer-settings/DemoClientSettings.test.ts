/*
 * Follows the demo client from the button through seeding to its end. The fake service answers
 * from `seed`, which the POST sets to Seeding and the test later to Ready or Failed. The success
 * toast may appear only for Ready.
 */
import { VueQueryPlugin } from '@tanstack/vue-query'
import { expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'

import { createAppQueryClient } from '@/core/queryClient'
import { queryKeys } from '@/core/queryKeys'
import type { DemoSeed } from '@/domain/demo'
import { startFakeService } from '@/testing/fakeService'
import { toast } from '@/ui/toast'

import DemoClientSettings from './DemoClientSettings.vue'

test.each<[DemoSeed, number]>([
  [{ status: 'Ready', clientId: 'demo' }, 1],
  [{ status: 'Failed', clientId: null }, 0],
])('a demo client counts as created once its history is written: %o', async (end, toasts) => {
  let seed: DemoSeed = { status: 'Absent', clientId: null }
  const success = vi.spyOn(toast, 'success')
  await startFakeService(({ method }) => {
    if (method === 'POST') seed = { status: 'Seeding', clientId: null }
    return seed
  })
  const queryClient = createAppQueryClient()
  await render(DemoClientSettings, {
    global: { plugins: [[VueQueryPlugin, { queryClient }]], stubs: { RouterLink: true } },
  })
  await page.getByRole('button', { name: 'Создать демо-клиента' }).click()
  await expect.element(page.getByText('Демо создаётся…')).toBeVisible()
  // The POST has been answered by now, but an accepted request is not yet a finished client.
  expect(success).not.toHaveBeenCalled()

  seed = end
  // Makes the page read the changed `seed` now, without waiting for a request of its own.
  await queryClient.refetchQueries({ queryKey: queryKeys.demo.all() })
  // Waits until the page has left the seeding state. Without this, the expected count of 0 after a
  // failure would pass before the page had reacted at all.
  await expect.element(page.getByText('Демо создаётся…')).not.toBeInTheDocument()
  expect(success).toHaveBeenCalledTimes(toasts)
  vi.restoreAllMocks()
  vi.unstubAllGlobals()
})
