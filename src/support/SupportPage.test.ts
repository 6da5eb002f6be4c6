/*
 * Renders the support page once and changes the auth store under it, from a visitor to a signed-in
 * trainer and then a client. The contacts are checked for the visitor, while the form and the link
 * back have to follow each change without a new rendering.
 */
import { VueQueryPlugin } from '@tanstack/vue-query'
import { createPinia } from 'pinia'
import { expect, test } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'
import { createMemoryHistory, createRouter } from 'vue-router'

import { useAuthStore, type AuthUser } from '@/identity/authStore'

import SupportPage from './SupportPage.vue'

const person: AuthUser = {
  identityId: 'u1',
  email: 'anna@palvano.test',
  firstName: 'Анна',
  lastName: 'Белова',
  businessUserId: null,
  trainerId: null,
  clientId: null,
  userType: null,
  tenantId: null,
  permissions: [],
  avatarUrl: null,
}

test('everybody finds the contacts, who is signed in also the form', async () => {
  const pinia = createPinia()
  const auth = useAuthStore(pinia)
  auth.isInitialized = true
  const routes = [{ path: '/:page(.*)*', component: { render: () => '' } }]
  const router = createRouter({ history: createMemoryHistory(), routes })
  await render(SupportPage, { global: { plugins: [pinia, router, VueQueryPlugin] } })
  const form = page.getByRole('button', { name: 'Написать в поддержку' })
  const back = page.getByRole('link', { name: /^(На главную|В профиль)$/ })

  // The messenger's link begins with the @ sign, while an email address has a character before it,
  // which the pattern `.@` further down requires.
  const messenger = page.getByRole('link', { name: /^@/ })
  await expect.element(messenger).toHaveAttribute('target', '_blank')
  await expect.element(messenger).toHaveAttribute('rel', 'noopener noreferrer')
  await expect.element(page.getByRole('link', { name: /.@/ })).not.toHaveAttribute('target')
  await expect.element(back).toHaveAttribute('href', '/')
  // Looks once without waiting, which is enough because the checks above have already seen the
  // page rendered.
  expect(form.query()).toBeNull()

  auth.authMode = 'offline'
  auth.user = { ...person, userType: 'Trainer' }
  await expect.element(form).toBeVisible()
  await expect.element(back).toHaveAttribute('href', '/')

  // Only a client is led back to a profile; the visitor and the trainer go to the main page.
  auth.user = { ...person, userType: 'Client' }
  await expect.element(back).toHaveTextContent('В профиль')
  await expect.element(back).toHaveAttribute('href', '/c/profile')
})
