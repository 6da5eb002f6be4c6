import * as z from 'zod'

import {
  type ClientPage,
  type NewClient,
  CLIENT_GOAL_LABELS,
  CLIENT_LEVEL_LABELS,
  ClientStatus,
} from '@/domain/client'

import { createRoutes, readBody, readQuery } from '../api/http'
import { editableClient, ownClient } from '../api/ownClient'
import { paging, takePage } from '../api/paging'
import { signedInTrainer } from '../api/people'
import { callerToday, clientToday, fileUrl } from '../api/request'
import { containsWords } from '../exercises/search'
import { clients, fullName } from '../people'
import { clientRecord, listItem } from './record'
import { removeClient } from './removeClient'

const filters = z.object({
  ...paging(25, 500),
  searchTerm: z.string().default(''),
  statusId: z.coerce.number().int().min(1).max(5).optional(),
})

const within = (lowest: number, highest: number, message: string) =>
  z.number(message).min(lowest, message).max(highest, message)

const idOf = (labels: Readonly<Record<number, string>>, message: string) =>
  z.number(message).refine((id) => id in labels, message)

const newClient: z.ZodType<NewClient> = z.object({
  firstName: z.string('Укажите имя').trim().min(1, 'Укажите имя').max(100, 'Имя слишком длинное'),
  lastName: z
    .string('Фамилия не читается')
    .trim()
    .max(100, 'Фамилия слишком длинная')
    .nullish()
    .transform((name) => name || null),
  age: within(10, 110, 'Возраст — целое число от 10 до 110 лет')
    .int('Возраст — целое число от 10 до 110 лет')
    .nullable()
    .default(null),
  height: within(80, 250, 'Рост — от 80 до 250 см').nullable().default(null),
  startWeight: within(20, 500, 'Вес — от 20 до 500 кг').nullable().default(null),
  goalId: idOf(CLIENT_GOAL_LABELS, 'Выберите цель'),
  levelId: idOf(CLIENT_LEVEL_LABELS, 'Выберите уровень'),
})

const noteText = z.object({
  text: z
    .string('Заметка не читается')
    .trim()
    .max(2000, 'Заметка — не больше 2000 символов')
    .nullable(),
})

export const routes = createRoutes()

routes.get('/clients', (context) => {
  const trainer = signedInTrainer(context)
  const { searchTerm, statusId, ...page } = readQuery(context, filters)
  const today = callerToday(context)
  const matching = clients
    .filter(
      (client) =>
        client.trainerId === trainer.id &&
        (statusId === undefined || client.statusId === statusId) &&
        containsWords(fullName(client), searchTerm),
    )
    .sort((a, b) => b.createdOnUtc.localeCompare(a.createdOnUtc))
  const answer: ClientPage = {
    items: takePage(matching, page).map((client) =>
      listItem(client, fileUrl(context, client.avatarKey), today),
    ),
    totalCount: matching.length,
  }
  return context.json(answer)
})

routes.get('/clients/:id', (context) => {
  const client = ownClient(context, context.req.param('id'))
  const avatarUrl = fileUrl(context, client.avatarKey)
  return context.json(clientRecord(client, avatarUrl, clientToday(context, client)))
})

routes.post('/clients', async (context) => {
  const trainer = signedInTrainer(context)
  const entered = await readBody(context, newClient)
  const client = clients.put({
    id: crypto.randomUUID(),
    trainerId: trainer.id,
    accountId: null,
    ...entered,
    statusId: ClientStatus.Invited,
    contraindications: [],
    tags: [],
    phone: null,
    email: null,
    telegramUsername: null,
    avatarKey: null,
    isDemo: false,
    timeZoneId: null,
    introProtocol: null,
    trainerNote: null,
    createdOnUtc: new Date().toISOString(),
  })
  return context.json(client.id, 201)
})

routes.delete('/clients/:id', (context) => {
  removeClient(ownClient(context, context.req.param('id')).id)
  return context.body(null, 204)
})

routes.put('/clients/:id/trainer-note', async (context) => {
  const client = editableClient(context, context.req.param('id'))
  const { text } = await readBody(context, noteText)
  clients.update(client.id, { trainerNote: text || null })
  return context.body(null, 204)
})
