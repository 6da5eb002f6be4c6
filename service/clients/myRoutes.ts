/*
 * Lets signed-in clients read their own profile and their trainer's contact details, and set or
 * remove their avatar. No route takes a client id: the row comes from signedInClient, so a client
 * can't address somebody else's.
 */
import * as z from 'zod'

import { createRoutes, found, readBody } from '../api/http'
import { signedInClient } from '../api/people'
import { fileUrl } from '../api/request'
import { clients, fullName, trainers } from '../people'
import { storageKey } from '../storage/keys'
import { checkFiles } from '../storage/uploads'

export const routes = createRoutes()

routes.get('/my/profile', (context) => {
  // A missing last name or email is sent as an empty string, not as null.
  const { firstName, lastName, email, avatarKey } = signedInClient(context)
  const avatarUrl = fileUrl(context, avatarKey)
  return context.json({ firstName, lastName: lastName ?? '', email: email ?? '', avatarUrl })
})

routes.get('/my/trainer', (context) => {
  const trainer = found(trainers.get(signedInClient(context).trainerId), 'Тренер')
  return context.json({
    name: fullName(trainer),
    avatarUrl: fileUrl(context, trainer.avatarKey),
    telegramHandle: trainer.telegramUsername,
  })
})

routes.put('/my/avatar', async (context) => {
  const { id } = signedInClient(context)
  const avatar = await readBody(context, z.strictObject({ avatarKey: storageKey }))
  // The check precedes the update, so when it throws, the former avatar stays. The strict body
  // holds nothing but avatarKey and can be passed on whole.
  checkFiles(context, [avatar.avatarKey], { categories: ['avatar'], clientId: id })
  clients.update(id, avatar)
  return context.body(null, 204)
})

routes.delete('/my/avatar', (context) => {
  clients.update(signedInClient(context).id, { avatarKey: null })
  return context.body(null, 204)
})
