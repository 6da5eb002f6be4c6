/*
 * Lists, adds and deletes clients' progress photos. A row holds a storage key and a pose number;
 * the file's address and the pose's name are worked out anew for each answer. Adding a photo runs
 * all its checks before the row is stored.
 */
import { randomUUID } from 'node:crypto'

import * as z from 'zod'

import type { ProgressPhoto } from '@/domain/progress'

import { createRoutes, found, readBody, readQuery, type ApiContext } from '../api/http'
import { reachableClient } from '../api/ownClient'
import { fileUrl } from '../api/request'
import type { ClientRow } from '../people'
import { storageKey } from '../storage/keys'
import { checkFiles } from '../storage/uploads'
import { date, refuseFuture } from './figures'
import { photos, poses, type PhotoRow } from './progress'
import { clientViewers } from './viewers'

const photo = z.strictObject({
  clientId: z.string(),
  url: storageKey,
  poseId: z.int('Выберите ракурс'),
  photoDate: date,
})

/**
 * Finds a pose among the built-in ones and those of the client's current trainer. For a pose of
 * another trainer it gives undefined: a new photo is then refused, and a stored one is listed with
 * an empty name.
 */
function poseOf(poseId: number, { trainerId }: Pick<ClientRow, 'trainerId'>) {
  return poses.find(
    (pose) => pose.poseId === poseId && (pose.trainerId === null || pose.trainerId === trainerId),
  )
}

function describe(context: ApiContext, client: ClientRow, photo: PhotoRow): ProgressPhoto {
  const { id, storageKey, poseId, photoDate } = photo
  const poseName = poseOf(poseId, client)?.name ?? ''
  return { id, url: fileUrl(context, storageKey), poseId, poseName, photoDate }
}

export const routes = createRoutes()

for (const { prefix, clientOf } of clientViewers) {
  routes.get(`${prefix}/photos`, (context) => {
    const client = clientOf(context)
    const { poseId } = readQuery(
      context,
      z.strictObject({ poseId: z.coerce.number().int().optional() }),
    )
    // Without a poseId in the query, each photo's pose is compared with itself, so all poses pass.
    // Photos come newest first, and those of one day in the order of their pose numbers.
    const shown = photos
      .filter((photo) => photo.clientId === client.id && (poseId ?? photo.poseId) === photo.poseId)
      .sort((a, b) => b.photoDate.localeCompare(a.photoDate) || a.poseId - b.poseId)
    return context.json(shown.map((photo) => describe(context, client, photo)))
  })
}

routes.post('/photos', async (context) => {
  const { clientId, url, poseId, photoDate } = await readBody(context, photo)
  const client = reachableClient(context, clientId)
  refuseFuture(photoDate)
  // Called only for its refusal: the pose must be one that this client can use.
  found(poseOf(poseId, client), 'Ракурс')
  checkFiles(context, [url], { categories: ['progress-photo'], clientId })
  // The body's url is in fact a storage key. The random id lets several photos of the same day and
  // pose stand side by side.
  photos.put({ id: randomUUID(), clientId, storageKey: url, poseId, photoDate })
  return context.body(null, 204)
})

routes.delete('/photos/:id', (context) => {
  const { id, clientId } = found(photos.get(context.req.param('id')), 'Фото')
  // The client is known only from the row, so access is checked after the lookup and before the
  // removal.
  reachableClient(context, clientId)
  photos.remove(id)
  return context.body(null, 204)
})
