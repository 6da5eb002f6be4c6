/*
 * Follows the health data consent dialog through changes of the consents the service reports. It
 * appears once the general consent is there without the health one, leaving it leads to the home
 * page, and it goes away when both are given. The steps build on each other: each changes `given`
 * and then invalidates the cached consents to have them read again.
 */
import { VueQueryPlugin } from '@tanstack/vue-query'
import { createPinia } from 'pinia'
import { expect, test } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page, userEvent } from 'vitest/browser'
import { createMemoryHistory, createRouter } from 'vue-router'

import { createAppQueryClient } from '@/core/queryClient'
import { startFakeService } from '@/testing/fakeService'

import HealthConsentModal from './HealthConsentModal.vue'

test('who has given the general consent is asked for the other one, or goes home', async () => {
  // The fake service reads this variable at every request.
  let given: string[] = []
  await startFakeService(() => given.map((consentType) => ({ consentType, isGranted: true })))
  const component = { render: () => null }
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [{ path: '/:page(.*)*', component }],
  })
  await router.push('/self-training/nutrition')
  const queryClient = createAppQueryClient()
  await render(HealthConsentModal, {
    global: { plugins: [createPinia(), router, [VueQueryPlugin, { queryClient }]] },
  })
  const consent = page.getByRole('dialog', { name: 'Согласие на обработку данных о здоровье' })
  const consents = { queryKey: ['trainer-consents'] }
  // Waits for the empty answer to be cached. Before that, a missing dialog would prove nothing.
  await expect.poll(() => queryClient.getQueryData(consents.queryKey)).toEqual([])
  expect(consent.query()).toBeNull()

  given = ['general_pd']
  await queryClient.invalidateQueries(consents)
  await expect.element(consent).toBeVisible()
  await userEvent.keyboard('{Escape}')
  await expect.poll(() => router.currentRoute.value.path).toBe('/')

  given = ['general_pd', 'health_data']
  await queryClient.invalidateQueries(consents)
  await expect.element(consent).not.toBeInTheDocument()

  // Another element with the dialog role is in the page when the consent is withdrawn. The consent
  // has to appear all the same.
  const form = document.createElement('form')
  form.role = 'dialog'
  document.body.append(form)
  given = ['general_pd'] // withdrawn in another tab
  await queryClient.invalidateQueries(consents)
  await expect.element(consent).toBeVisible()
  form.remove()
})
