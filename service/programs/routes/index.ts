import { createRoutes } from '../../api/http'
import * as candidates from './candidates'
import * as comments from './comments'
import * as myPrograms from './myPrograms'
import * as newPrograms from './newPrograms'
import { alternativeRoutes } from './planAlternatives'
import { dayRoutes } from './planDays'
import { exerciseRoutes } from './planExercises'
import { programPlans, templatePlans } from './plans'
import { supersetRoutes } from './planSupersets'
import * as programs from './programs'
import * as templates from './templates'

export const routes = createRoutes()

for (const part of [
  newPrograms.routes,
  programs.routes,
  comments.routes,
  dayRoutes(programPlans),
  exerciseRoutes(programPlans, '/prescription'),
  alternativeRoutes(programPlans),
  supersetRoutes(programPlans),
]) {
  routes.route('/programs', part)
}

for (const part of [
  templates.routes,
  dayRoutes(templatePlans),
  exerciseRoutes(templatePlans, ''),
  alternativeRoutes(templatePlans),
  supersetRoutes(templatePlans),
]) {
  routes.route('/templates', part)
}

routes.route('/', myPrograms.routes)
routes.route('/', candidates.routes)
