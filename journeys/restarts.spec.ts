import type { BodyWeightEntry, StrengthProgress } from '@/domain/progress'

import { expect, test } from './support/journey'
import { startService } from './support/ownService'
import { Session } from './support/session'

test('a killed service keeps what it answered, and who is signed in', async ({ request }) => {
  const service = await startService()
  try {
    const session = await Session.start(request, 'new@palvano.test', service.origin)
    const trainerId = await (await session.post('trainers/register-self')).json()
    await service.restart('SIGKILL')

    expect(await (await session.get('auth/me')).json()).toMatchObject({ userId: trainerId })
    expect((await session.refresh()).status()).toBe(200)
  } finally {
    await service.stop()
  }
})

test('days pass while people work with the data', async ({ request, playwright }) => {
  const service = await startService()
  const context = await playwright.request.newContext()
  try {
    const client = await Session.start(request, 'client@palvano.test', service.origin)
    const today = new Date().toLocaleDateString('sv-SE', { timeZone: 'Europe/Moscow' })
    const moscow = { 'X-Palvano-Time-Zone': 'Europe/Moscow' }
    const weighing = { weight: 99.9, recordedDate: today }
    expect((await client.post('my/body-weights', weighing, moscow)).status()).toBe(204)

    await service.restart('SIGTERM', 15)
    const trainer = await Session.start(context, 'trainer@palvano.test', service.origin)
    const { items } = await (await trainer.get('clients?searchTerm=Ковалёва')).json()
    const read = async (path: string) =>
      (await trainer.get(`${path}?clientId=${items[0].id}`)).json()
    const weights: BodyWeightEntry[] = await read('body-weights')
    expect(weights.filter(({ recordedDate }) => recordedDate === today)).toMatchObject([weighing])
    expect((weights.at(-1)?.recordedDate ?? '') > today, 'weighings since then').toBe(true)
    const { dataPoints }: StrengthProgress = await read('strength-progress')
    expect((dataPoints.at(-1)?.date ?? '') > today, 'workouts since then').toBe(true)
  } finally {
    await context.dispose()
    await service.stop()
  }
})
