/*
 * Manages the poses that progress photos are sorted by. Built-in poses have no trainer and can't
 * be changed here; others belong to the trainer who added them. Changing and deleting both pass
 * through findOwnPose, and a pose that photos still refer to can't be deleted.
 */
import * as z from 'zod'

import type { PoseTemplate } from '@/domain/progress'

import { createRoutes, found, problem, readBody, type ApiContext } from '../api/http'
import { signedInPerson, signedInTrainer } from '../api/people'
import { checkIns } from '../checkIns/checkIns'
import { photos, poses, type PoseRow } from './progress'

const pose = z.strictObject({
  name: z
    .string('Введите название позы')
    .trim()
    .min(1, 'Введите название позы')
    .max(100, 'Название позы — не больше 100 символов'),
  displayOrder: z.int('Неверный порядок').min(1, 'Неверный порядок'),
})

const describe = ({ poseId, name, displayOrder, trainerId }: PoseRow): PoseTemplate => ({
  id: poseId,
  name,
  displayOrder,
  isSystem: trainerId === null,
})

/**
 * A built-in pose is refused openly with 403, as everyone can see it. Another trainer's pose gets
 * the same answer as a missing one, so its existence isn't revealed.
 */
function findOwnPose(context: ApiContext): PoseRow {
  const trainer = signedInTrainer(context)
  const row = found(poses.get(context.req.param('id') ?? ''), 'Поза')
  if (row.trainerId === null) throw problem(403, { detail: 'Системную позу нельзя изменить' })
  return found(row.trainerId === trainer.id ? row : undefined, 'Поза')
}

/**
 * Photos are kept in two places, the photo table and the data of check-ins, which may be absent.
 * Both must be searched.
 */
function isInUse(poseId: number): boolean {
  const showsIt = (photo: { poseId: number }): boolean => photo.poseId === poseId
  return Boolean(
    photos.find(showsIt) ?? checkIns.find(({ data }) => data?.photos.some(showsIt) ?? false),
  )
}

export const routes = createRoutes()

/** Built-in poses first. Clients get the poses of their trainer. */
routes.get('/pose-templates', (context) => {
  const { trainer, client } = signedInPerson(context)
  // Trainers see their own poses, clients those of their trainer. A client without a trainer gets
  // just the built-in ones.
  const ownerId = trainer?.id ?? client?.trainerId
  const shown = poses
    .filter(({ trainerId }) => trainerId === null || trainerId === ownerId)
    .sort(
      (a, b) =>
        Number(a.trainerId !== null) - Number(b.trainerId !== null) ||
        a.displayOrder - b.displayOrder,
    )
  return context.json(shown.map(describe))
})

routes.post('/pose-templates', async (context) => {
  const trainerId = signedInTrainer(context).id
  const body = await readBody(context, pose)
  // Numbers go up from the highest in use: 1, 2 and 5 give 6. The 0 makes the first pose 1 when
  // the table is empty. Deleting the highest pose frees its number, so isInUse also keeps old
  // photos from showing a later pose.
  const poseId = Math.max(0, ...poses.all().map(({ poseId }) => poseId)) + 1
  // The row's id is the pose number as text, because clients get the number as id and send it back
  // in the path.
  const row = poses.put({ id: String(poseId), poseId, trainerId, ...body })
  return context.json(describe(row), 201)
})

routes.put('/pose-templates/:id', async (context) => {
  const { id } = findOwnPose(context)
  poses.update(id, await readBody(context, pose))
  return context.body(null, 204)
})

routes.delete('/pose-templates/:id', (context) => {
  const { id, poseId } = findOwnPose(context)
  if (isInUse(poseId)) throw problem(409, { detail: 'Есть фото с этой позой, её нельзя удалить' })
  poses.remove(id)
  return context.body(null, 204)
})
