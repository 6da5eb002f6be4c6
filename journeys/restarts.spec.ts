import { spawnSync } from 'node:child_process'

import type { BodyWeightEntry, StrengthProgress } from '@/domain/progress'

import { expect, test } from './support/journey'
import { findFreePort, startService } from './support/ownService'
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

test('a second start by mistake says why it ends, and takes nothing from the first', async ({
  request,
}) => {
  const service = await startService()
  const { PORT, DATA_DIR } = service.env
  const otherPorts = {
    PORT: String(await findFreePort()),
    IDENTITY_PORT: String(await findFreePort()),
  }
  try {
    const session = await Session.start(request, 'new@palvano.test', service.origin)
    const trainerId = await (await session.post('trainers/register-self')).json()
    for (const [env, reason] of [
      [{}, `^Port ${PORT} is in use.*\n$`],
      [otherPorts, `^The data folder ${DATA_DIR} is in use.*\n$`],
    ] as const) {
      const { status, stderr } = spawnSync(
        process.execPath,
        ['--import', 'tsx', 'service/main.ts'],
        { env: { ...service.env, ...env }, encoding: 'utf8' },
      )
      expect(stderr).toMatch(new RegExp(reason))
      expect(status).toBe(1)
    }

    await service.restart('SIGTERM')
    expect(await (await session.get('auth/me')).json()).toMatchObject({ userId: trainerId })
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
