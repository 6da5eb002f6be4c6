/*
 * Assembles the HTTP routes for programs, templates and a trainer's own training into one router.
 * The same route factories run with different `Plans` objects, so one set of day, exercise and
 * superset handlers serves all three prefixes, while the `Plans` object decides who may edit and
 * how changes are stored.
 */
import { createRoutes } from '../../api/http'
import * as candidates from './candidates'
import * as comments from './comments'
import * as myPrograms from './myPrograms'
import * as newPrograms from './newPrograms'
import { alternativeRoutes } from './planAlternatives'
import { dayOrderRoutes, dayRoutes } from './planDays'
import { exerciseRoutes, noteRoutes } from './planExercises'
import { programPlans, selfPlans, templatePlans } from './plans'
import { membersOfTemplate, supersetRoutes } from './planSupersets'
import * as programs from './programs'
import * as selfPrograms from './selfPrograms'
import * as templates from './templates'

export const routes = createRoutes()

for (const part of [
  newPrograms.routes,
  programs.routes,
  comments.routes,
  dayOrderRoutes(programPlans),
  dayRoutes(programPlans),
  noteRoutes(programPlans),
  exerciseRoutes(programPlans, '/prescription'),
  alternativeRoutes(programPlans),
  supersetRoutes(programPlans),
]) {
  routes.route('/programs', part)
}

// Templates pass their own variants: `true` selects the template body schemas, the empty string
// puts a prescription on the entry's own address, and `membersOfTemplate` also demands a `typeId`.
for (const part of [
  templates.routes,
  dayOrderRoutes(templatePlans),
  dayRoutes(templatePlans, true),
  noteRoutes(templatePlans),
  exerciseRoutes(templatePlans, ''),
  alternativeRoutes(templatePlans),
  supersetRoutes(templatePlans, membersOfTemplate),
]) {
  routes.route('/templates', part)
}

for (const part of [
  newPrograms.selfRoutes,
  selfPrograms.routes,
  dayRoutes(selfPlans),
  exerciseRoutes(selfPlans, '/prescription'),
  supersetRoutes(selfPlans),
]) {
  routes.route('/my-training', part)
}

// `myPrograms` spells out its full `/my/...` paths itself, so it is mounted without a prefix.
routes.route('/', myPrograms.routes)
routes.route('/', candidates.routes)
