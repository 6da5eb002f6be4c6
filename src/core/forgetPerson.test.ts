/*
 * Puts data of two people into the device values, the stored answers, the outbox and the kept
 * files, removes one person, and checks that only the other one's entries are left.
 */
import { expect, test } from 'vitest'

import { forgetPerson } from './forgetPerson'
import { enqueueOutboxOp, getAllOps } from './outbox'
import { storage } from './queryPersistence'
import { keepFile, listKeptFiles } from './uploads/keptFiles'
import { deviceValues } from './webStorage'

const PEOPLE = ['who-left', 'who-stays']

test('what goes with an account is only what was its owner’s', async () => {
  await Promise.all(
    PEOPLE.map(async (identityId) => {
      const scope = `authz-v2:${identityId}:Client`
      // Encoding escapes the colons of the scope but keeps letters and hyphens, so the id still
      // stands in the key as plain text.
      const place = `draft:${encodeURIComponent(scope)}:day`
      deviceValues.write(place, '{}')
      // This key holds only an index; the id occurs in the value alone, so the entry goes only if
      // values are searched too.
      deviceValues.write(`last words ${PEOPLE.indexOf(identityId)}`, JSON.stringify([{ scope }]))
      await storage.setItem(place, '{}')
      const write = { identityId, authorizationScopeId: scope, path: 'results', body: {} }
      const capturedAt = new Date().toISOString()
      await enqueueOutboxOp({ ...write, dedupeKey: identityId, capturedAt })
      const film = { name: 'film.mp4', mimeType: 'video/mp4', size: 4 }
      await keepFile({ ...film, stagedId: identityId, place, keptAt: capturedAt })
    }),
  )
  await forgetPerson('who-left', 'receipt')
  const left = [
    deviceValues.listKeys(),
    deviceValues.listKeys().map((name) => String(deviceValues.read(name))),
    await storage.keys(),
    (await getAllOps()).map(({ authorizationScopeId }) => authorizationScopeId),
    (await listKeptFiles()).map(({ place }) => place),
  ]
  // Exactly one match per list is expected: a second means that data stayed behind, none means
  // that the other person lost theirs.
  for (const names of left) {
    const theirs = names.filter((name) => PEOPLE.some((person) => name.includes(person)))
    expect(theirs).toEqual([expect.stringContaining('who-stays')])
  }
})
