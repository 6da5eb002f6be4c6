import * as z from 'zod'

import type { NutritionPlan } from '@/domain/nutrition'

import { createRoutes, found, problem, readBody, type ApiContext } from '../api/http'
import { ownClient, reachableClient } from '../api/ownClient'
import { signedInClient } from '../api/people'
import { clientToday } from '../api/request'
import { tellOfMacros } from '../notifications/events'
import type { ClientRow } from '../people'
import { nutritionPlans } from './plans'
import { giveTargets } from './targets'

const amount = (highest: number, message: string) =>
  z.number(message).min(0, message).max(highest, message)

const targets = z.object({
  calories: amount(20_000, 'Калории — от 0 до 20000 ккал'),
  protein: amount(2000, 'Белки — от 0 до 2000 г'),
  fat: amount(2000, 'Жиры — от 0 до 2000 г'),
  carbs: amount(2000, 'Углеводы — от 0 до 2000 г'),
})

const recommendations = z
  .string('Заметки не читаются')
  .max(4000, 'Заметки — не больше 4000 символов')

const newPlan = targets.extend({
  clientId: z.string(),
  recommendations: recommendations.nullable().default(null),
})

const supplement = z.string().trim().min(1).max(200, 'Название добавки слишком длинное')

/** What can be changed, each under an address of its own. */
const changes = {
  macros: targets.extend({ trainingDayMacros: targets.nullable().default(null) }),
  recommendations: z.object({ recommendations }),
  supplements: z.object({ supplements: z.array(supplement).max(50, 'Не больше 50 добавок') }),
  'water-intake': z.object({ waterIntake: amount(20_000, 'Вода — от 0 до 20000 мл') }),
}

const findPlan = ({ id }: ClientRow) => found(nutritionPlans.get(id), 'План питания')

export const routes = createRoutes()

function answerPlan(context: ApiContext, client: ClientRow): Response {
  const { id: _, ...plan } = findPlan(client)
  const answer: NutritionPlan = plan
  return context.json(answer)
}

routes.get('/my/nutrition', (context) => answerPlan(context, signedInClient(context)))

routes.get('/nutrition-plans/:clientId', (context) =>
  answerPlan(context, ownClient(context, context.req.param('clientId'))),
)

routes.post('/nutrition-plans', async (context) => {
  const { clientId, ...entered } = await readBody(context, newPlan)
  const client = reachableClient(context, clientId)
  const { id } = client
  if (nutritionPlans.get(id)) throw problem(409, { detail: 'У клиента уже есть план питания' })
  nutritionPlans.put({
    id,
    ...entered,
    trainingDayMacros: null,
    supplements: [],
    waterIntake: null,
  })
  giveTargets(id, { ...entered, trainingDayMacros: null }, clientToday(context, client))
  tellOfMacros(client, entered.calories)
  return context.json(id, 201)
})

for (const [path, schema] of Object.entries(changes)) {
  routes.put(`/nutrition-plans/:clientId/${path}`, async (context) => {
    const client = reachableClient(context, context.req.param('clientId'))
    findPlan(client)
    const plan = nutritionPlans.update(client.id, await readBody(context, schema))
    if (path === 'macros') {
      giveTargets(client.id, plan, clientToday(context, client))
      tellOfMacros(client, plan.calories)
    }
    return context.body(null, 204)
  })
}
