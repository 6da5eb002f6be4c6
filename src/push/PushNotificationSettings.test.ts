/*
 * Checks the push settings screens in a browser against a fake service: removing a device through
 * the confirmation dialog, and what an iPhone browser offers instead of the switch. `show` mounts
 * either component with the plugins and the dialog it relies on.
 */
import { VueQueryPlugin } from '@tanstack/vue-query'
import { createPinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'
import { defineComponent, h, type Component } from 'vue'

import { createAppQueryClient } from '@/core/queryClient'
import { startFakeService } from '@/testing/fakeService'
import { ConfirmDialog } from '@/ui/confirm'

import PushDevicesList from './PushDevicesList.vue'
import PushNotificationSettings from './PushNotificationSettings.vue'

async function show(component: Component): Promise<void> {
  // A new client for each call, so that no cached devices carry over between tests.
  const queryClient = createAppQueryClient()
  // The question appears in `ConfirmDialog`, which has to be mounted beside the component;
  // otherwise there would be no button to confirm with.
  const screen = defineComponent(() => () => [h(component), h(ConfirmDialog)])
  await render(screen, { global: { plugins: [createPinia(), [VueQueryPlugin, { queryClient }]] } })
}

test('a device is removed after a question that names it', async () => {
  const createdOnUtc = '2026-04-05T10:00:00Z'
  // 61 characters are one more than the question shows, so the name must be cut to 60 and end in
  // "…". The null agent covers the text for an unknown device.
  let devices = [
    { id: 'd1', platform: 'Android', createdOnUtc, userAgent: 'x'.repeat(61) },
    { id: 'd2', platform: 'Web', createdOnUtc, userAgent: null },
  ]
  const requests = await startFakeService(({ method }) => {
    if (method === 'GET') return devices
    // Empties the whole list, although only d1 is deleted. The text for no devices can therefore
    // appear only after the list is loaded again; merely hiding d1 would leave d2.
    devices = []
    return new Response(null, { status: 204 })
  })
  await show(PushDevicesList)
  await expect.element(page.getByText('Неизвестное устройство')).toBeVisible()
  await expect.element(page.getByText('ANDROID · добавлено 05 апр. 2026 г.')).toBeVisible()
  await page.getByRole('button', { name: 'Удалить устройство Android' }).click()
  await expect
    .element(page.getByRole('alertdialog', { name: 'Удалить устройство?' }))
    .toHaveAccessibleDescription(
      `Push-уведомления на «${'x'.repeat(60)}…» больше не будут приходить.`,
    )
  // Without `exact`, the name would also match the buttons whose labels begin with the same word.
  await page.getByRole('button', { name: 'Удалить', exact: true }).click()
  await expect.element(page.getByText('Нет подключённых устройств')).toBeVisible()
  expect(requests).toContain('DELETE notifications/push-tokens/d1')
})

test('in a browser on an iPhone the way leads to the store', async () => {
  // Replaces the getter, since `navigator.userAgent` can't be assigned.
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('iPhone')
  await startFakeService()
  await show(PushNotificationSettings)
  await expect.element(page.getByRole('switch')).toBeDisabled()
  await expect
    .element(page.getByRole('link', { name: 'Открыть App Store →' }))
    .toHaveAttribute('rel', 'noreferrer')
  // The instructions for enabling notifications would be of no use here, where the switch stays
  // disabled.
  await expect.element(page.getByText('Как включить уведомления')).not.toBeInTheDocument()
})
