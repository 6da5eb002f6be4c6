/*
 * Fills the device with the same data for two people, one a little over a month ago and one a
 * little under, then sweeps it once. The person's name is part of each key and id, so what is left
 * can be told apart by name.
 */
import { expect, test, vi } from 'vitest'

import { deviceParts, toDraftPrefix } from '@/core/drafts'
import { enqueueOutboxOp, getAllOps } from '@/core/outbox'
import { keepFile, listKeptFiles } from '@/core/uploads/keptFiles'
import { deviceValues } from '@/core/webStorage'
import { emptyDraft, toDraftKey, writeDraft } from '@/workout/drafts/storage'

import { sweepDevice } from './sweepDevice'

const DAY = 24 * 60 * 60 * 1000

test('a month after the last change, nobody’s drafts and films are left on the device', async () => {
  const now = Date.now()
  // Only `Date` is faked: storage works asynchronously and needs the real timers to go on.
  vi.useFakeTimers({ toFake: ['Date'] })
  for (const [person, age] of Object.entries({ gone: 31, here: 29 })) {
    vi.setSystemTime(now - age * DAY)
    const day = { mode: 'client', programId: 'program', dayId: 'day', date: '2030-05-01' } as const
    const workout = toDraftKey(person, day)
    writeDraft(workout, emptyDraft())
    const checkin = `${toDraftPrefix('palvano:checkin-draft:v1:', person)}checkin`
    deviceParts.write(checkin, new Map([['weight', 80]]))
    const film = { stagedId: person, name: 'film.mp4', mimeType: 'video/mp4', size: 4 }
    const keptAt = new Date().toISOString()
    // eslint-disable-next-line no-await-in-loop -- the time is set for one person after the other
    await keepFile({ ...film, place: workout, keptAt })
    const write = { identityId: person, authorizationScopeId: person, path: 'results', body: {} }
    // eslint-disable-next-line no-await-in-loop
    await enqueueOutboxOp({ ...write, dedupeKey: person, capturedAt: keptAt })
  }
  // The sweep must see today's date, or the data of "gone" wouldn't look 31 days old.
  vi.useRealTimers()
  await sweepDevice()
  expect(deviceValues.listKeys().filter((key) => key.includes('gone'))).toEqual([])
  // The two keys are the workout draft and the check-in draft.
  expect(deviceValues.listKeys().filter((key) => key.includes('here'))).toHaveLength(2)
  expect((await listKeptFiles()).map(({ stagedId }) => stagedId)).toEqual(['here'])
  // Unsent writes aren't subject to the sweep: both stay, even the one captured 31 days ago.
  expect(await getAllOps()).toHaveLength(2)
})
