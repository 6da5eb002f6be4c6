/*
 * Creates, reads and changes nutrition plans, for a trainer's clients and for the trainer's own
 * training. Each handler first resolves whose plan is meant, then works on the row with that
 * person's id. `createPlan` serves both kinds of owner, and the loop at the end registers the same
 * reading and changing routes for both. Whenever macros are set, the plan row is written first,
 * then the dated targets, and a client is notified last.
 */
import * as z from 'zod'

import { TARGET_LIMITS } from '@/domain/figureLimits'
import type { NutritionPlan } from '@/domain/nutrition'

import { figure } from '../api/figure'
import { createRoutes, found, problem, readBody, type ApiContext } from '../api/http'
import { ownClient, reachableClient } from '../api/ownClient'
import { signedInClient, signedInTrainer } from '../api/people'
import { callerToday, clientToday } from '../api/request'
import { tellOfMacros } from '../notifications/events'
import type { ClientRow } from '../people'
import { nutritionPlans } from './plans'
import { giveTargets } from './targets'

const targets = z.strictObject({
  calories: figure(TARGET_LIMITS.calories, 'Калории'),
  protein: figure(TARGET_LIMITS.nutrient, 'Белки'),
  fat: figure(TARGET_LIMITS.nutrient, 'Жиры'),
  carbs: figure(TARGET_LIMITS.nutrient, 'Углеводы'),
})

const recommendations = z
  .string('Заметки не читаются')
  .max(4000, 'Заметки — не больше 4000 символов')

const newPlan = targets.extend({
  clientId: z.string(),
  recommendations: recommendations.nullish(),
})

/**
 * Trimmed before the length is checked, so a name of spaces alone is refused.
 */
const supplement = z.string().trim().min(1).max(200, 'Название добавки слишком длинное')

/** The parts of a plan, each with its own address. */
const changes = {
  macros: targets.extend({ trainingDayMacros: targets.nullable() }),
  recommendations: z.strictObject({ recommendations }),
  supplements: z.strictObject({ supplements: z.array(supplement).max(50, 'Не больше 50 добавок') }),
  'water-intake': z.strictObject({ waterIntake: figure(TARGET_LIMITS.water, 'Вода') }),
}

const findPlan = (ownerId: string) => found(nutritionPlans.get(ownerId), 'План питания')

export const routes = createRoutes()

function answerPlan(context: ApiContext, ownerId: string): Response {
  // The row's id is the owner's id and is not part of the answered plan.
  const { id: _, ...plan } = findPlan(ownerId)
  const answer: NutritionPlan = plan
  return context.json(answer)
}

routes.get('/my/nutrition', (context) => answerPlan(context, signedInClient(context).id))

/** The owner of a plan, with today's date in their time zone. */
interface Planned {
  id: string
  today: string
  /** The client to notify; undefined for the trainer's own plan. */
  client?: ClientRow
}

/**
 * The date is the client's, not the trainer's, since the targets start on the client's day.
 */
function plannedClient(context: ApiContext, clientId: string): Planned {
  const client = reachableClient(context, clientId)
  return { id: client.id, today: clientToday(context, client), client }
}

const plannedTrainer = (context: ApiContext): Planned => ({
  id: signedInTrainer(context).id,
  today: callerToday(context),
})

function createPlan(
  context: ApiContext,
  { id, today, client }: Planned,
  entered: z.infer<typeof targets>,
  recommendations: string | null = null,
) {
  // The plan's id is its owner's id, so a second plan would land on the same row.
  if (nutritionPlans.get(id)) throw problem(409, { detail: 'План питания уже есть' })
  const given = { ...entered, recommendations }
  const plan = { ...given, trainingDayMacros: null, supplements: [], waterIntake: null }
  nutritionPlans.put({ id, ...plan })
  giveTargets(id, plan, today)
  if (client) tellOfMacros(client, plan.calories)
  return context.json(id, 201)
}

routes.post('/nutrition-plans', async (context) => {
  // The remaining fields are exactly the four targets. Omitted recommendations arrive as undefined
  // and become null through the default in `createPlan`.
  const { clientId, recommendations, ...entered } = await readBody(context, newPlan)
  return createPlan(context, plannedClient(context, clientId), entered, recommendations)
})

routes.post('/my-training/nutrition', async (context) =>
  createPlan(context, plannedTrainer(context), await readBody(context, targets)),
)

// Each entry holds a path, a lookup for reading and a lookup for writing. For clients the two
// differ: reading goes through `ownClient`, writing through `reachableClient`.
for (const [path, read, write] of [
  [
    '/nutrition-plans/:clientId',
    (context: ApiContext) => ownClient(context, context.req.param('clientId') ?? '').id,
    (context: ApiContext) => plannedClient(context, context.req.param('clientId') ?? ''),
  ],
  ['/my-training/nutrition', (context: ApiContext) => signedInTrainer(context).id, plannedTrainer],
] as const) {
  routes.get(path, (context) => answerPlan(context, read(context)))

  // Registers one PUT per part, for example `/nutrition-plans/:clientId/water-intake`. A new key
  // in `changes` becomes a route by itself.
  for (const [part, schema] of Object.entries(changes)) {
    routes.put(`${path}/${part}`, async (context) => {
      const { id, today, client } = write(context)
      // Called for its refusal only: a part can be changed only in a plan that exists.
      findPlan(id)
      const plan = nutritionPlans.update(id, await readBody(context, schema))
      // The other parts do not affect the targets, so they change neither the target history nor
      // notify anyone.
      if (part === 'macros') {
        giveTargets(id, plan, today)
        if (client) tellOfMacros(client, plan.calories)
      }
      return context.body(null, 204)
    })
  }
}
