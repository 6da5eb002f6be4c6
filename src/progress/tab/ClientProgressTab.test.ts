/*
 * Mounts the progress tab against a fake service that holds back the client's record, then records
 * a weight and checks the date that was sent. The clock and the time zone are chosen so that UTC
 * and the client disagree about the day.
 */
import { VueQueryPlugin } from '@tanstack/vue-query'
import { expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page, userEvent } from 'vitest/browser'

import { anna } from '@/clients/client.fixture'
import { createAppQueryClient } from '@/core/queryClient'
import { startFakeService } from '@/testing/fakeService'

import ClientProgressTab from './ClientProgressTab.vue'

test('the day is that of the client, which only their record tells', async () => {
  // Fakes only `Date`, so that the real timers behind `waitFor` keep running.
  vi.useFakeTimers({ now: new Date('2026-04-15T12:00:00Z'), toFake: ['Date'] })
  const sent: unknown[] = []
  // Replaced once the record is requested; calling it answers that request.
  let tellClient: (record: object) => void = () => undefined
  const requests = await startFakeService(async (request) => {
    if (request.method === 'POST') sent.push(await request.json())
    if (request.url.endsWith('/clients/anna')) {
      return new Promise((resolve) => {
        tellClient = resolve
      })
    }
    if (request.url.includes('mobility')) return { exercises: [] }
    return request.url.includes('trend') || request.url.includes('average') ? null : []
  })
  await render(ClientProgressTab, {
    props: { clientId: 'anna' },
    global: { plugins: [[VueQueryPlugin, { queryClient: createAppQueryClient() }]] },
  })
  // The exact list proves that nothing else is loaded while the client's day is unknown.
  await vi.waitFor(() => expect(requests).toEqual(['GET clients/anna']))
  await expect.element(page.getByText('Записать вес')).not.toBeInTheDocument()

  // Kiritimati is 14 hours ahead of UTC, so 12:00 on 15 April is already 02:00 on 16 April there.
  tellClient({ ...anna, timeZoneId: 'Pacific/Kiritimati' })
  await page.getByRole('button', { name: 'Записать вес' }).click()
  await userEvent.fill(page.getByLabelText('Вес (кг)'), '61,4')
  await userEvent.keyboard('{Enter}')
  await vi.waitFor(() =>
    expect(sent).toEqual([{ clientId: 'anna', weight: 61.4, recordedDate: '2026-04-16' }]),
  )
  vi.useRealTimers()
})
