/*
 * Fills the application with example programs and training histories, and later continues them.
 * `seedTrainer` first seeds the exercise library, then the templates, then each client on the
 * roster, because a client's history is built from those templates. Demo clients take the same
 * path through `seedClient`, but their templates are only built in memory. The two exported `goOn`
 * functions pick up a program that is active at the start of a period and extend its training from
 * there.
 */
import { addDays } from '../../dates'
import { addMissingExercises, seedLibrary } from '../../exercises/seeds'
import { idFor } from '../../ids'
import { fullName, type Trainer, trainers } from '../../people'
import { characterOf, clientId, type Person, trainerId, wasThere } from '../../seeds/person'
import { rosters } from '../../seeds/roster'
import { Athlete, type AthleteSeed } from '../../workouts/seeds/athlete'
import { goOnTraining, seedHistory } from '../../workouts/seeds/mesocycles'
import { assignTemplate, startNextMesocycle } from '../assignments'
import type { ProgramRow, TemplateRow } from '../plan'
import { activeProgramOf, programs, statusOn } from '../programs'
import { allPlans, draftsFor, fewPlans, plansOf, trainsToday } from './followers'
import type { PlanSeed } from './planning'
import { ownPlan, pushPullLegs } from './plans/strength'
import { planTemplate, seedTemplate } from './templates'

/**
 * Both names end in а or я, which the test in `athleteOf` would take for a woman's name. Add any
 * other such man's name that joins the rosters, or he gets the wrong sex and default weight.
 */
const menWithWomanlyNames = ['Илья', 'Никита']

function athleteOf(person: Person): AthleteSeed {
  // Optional details have fallbacks: without a last name the trailing space is trimmed, and
  // without a starting weight a woman weighs 62 and a man 78.
  const { key, firstName, lastName = '', levelId, diligence = 0 } = person
  const isWoman = /[ая]$/.test(firstName) && !menWithWomanlyNames.includes(firstName)
  return {
    key,
    name: `${firstName} ${lastName}`.trim(),
    bodyWeight: person.startWeight ?? (isWoman ? 62 : 78),
    isWoman,
    levelId,
    diligence,
    wasThere: (daysAgo) => wasThere(person, daysAgo),
    isUnanswered: rosters.timur.some((client) => client.key === key),
  }
}

/** Call this after the people were seeded. */
export function seedPrograms(today: string): void {
  seedTrainer('marina', allPlans, today)
  seedTrainer('timur', fewPlans, today)
}

function seedTrainer(key: 'marina' | 'timur', plans: readonly PlanSeed[], today: string): void {
  const id = trainerId(key)
  const trainer = trainers.get(id)
  // The first ten characters of the timestamp are its date. An unknown trainer starts today.
  const since = trainer?.createdOnUtc.slice(0, 10) ?? today
  seedLibrary(id, plans, since)
  const templates = new Map(
    plans.map((plan, index) => {
      // Spaces the templates nine days apart: the third plan, with index 2, is created 18 days
      // after the trainer's start.
      const createdOnUtc = `${addDays(since, index * 9)}T11:05:00.000Z`
      // The key is the plan object itself, not its name, so `seedClient` finds a template only
      // through the same object.
      return [plan, seedTemplate(id, plan, createdOnUtc)]
    }),
  )
  const trainerName = trainer ? fullName(trainer) : ''
  for (const person of rosters[key]) seedClient(person, templates, trainerName, today)

  // Only `allPlans` contains this plan, so just one of the trainers gets a training history of
  // their own. `planTemplate` builds the plan without storing it among the templates.
  if (plans.includes(pushPullLegs)) {
    seedOwnTraining(trainerName, planTemplate(id, ownPlan, today), today)
  }
}

/** Programs of a demo client, created without templates. */
export function seedDemoPrograms(person: Person, trainer: Trainer, today: string): void {
  const plans = plansOf[characterOf(person.key)] ?? []
  addMissingExercises(trainer.id, plans)
  const templates = new Map(
    plans.map((plan) => [plan, planTemplate(trainer.id, plan, new Date().toISOString())]),
  )
  seedClient(person, templates, fullName(trainer), today)
}

const trainerAsAthlete = (name: string): AthleteSeed => ({
  key: 'trainer',
  name,
  bodyWeight: 61,
  isWoman: true,
  levelId: 3,
  diligence: 0.85,
  wasThere: () => true,
})

function seedOwnTraining(trainerName: string, plan: TemplateRow, today: string): void {
  const athlete = new Athlete(trainerAsAthlete(trainerName))
  const since = addDays(today, -80)
  // A null client marks the program as the trainer's own, and `goOnWithOwnTraining` later searches
  // for exactly that.
  const own = { clientId: null, trainerName, plans: [plan], trainsToday: false }
  seedHistory(athlete, { ...own, today, since, until: today })
}

function seedClient(
  person: Person,
  templates: ReadonlyMap<PlanSeed, TemplateRow>,
  trainerName: string,
  today: string,
): void {
  // Both values are days before today: with 90 and 10 the history runs from 90 days ago to 10 days
  // ago. Without `stopped` it runs up to today.
  const { key, joined, stopped = 0 } = person
  const client = clientId(key)
  const seeded = seedHistory(new Athlete(athleteOf(person)), {
    today,
    since: addDays(today, -joined),
    until: addDays(today, -stopped),
    clientId: client,
    trainerName,
    plans: (plansOf[characterOf(key)] ?? []).flatMap((plan) => templates.get(plan) ?? []),
    trainsToday: trainsToday.includes(key),
  })
  // Numbers the ids drawn for this client's drafts. Both drafts below share the counter, so their
  // parts get different numbers.
  let part = 0
  const draft = {
    createId: () => idFor('draft', key, part++),
    createdOnUtc: `${addDays(today, -1)}T15:10:00.000Z`,
    weeks: 8,
  }
  // Drafts are looked up by the person's own key, whereas the plans above go by `characterOf`.
  const plan = draftsFor[key]
  const template = plan && templates.get(plan)
  if (template) {
    const startDate = addDays(today, 3)
    programs.put(assignTemplate(template, { ...draft, clientId: client, startDate }))
  }
  const current = seeded.at(-1)
  if (key === 'anna' && current) {
    // Starts the day after the current mesocycle ends, so the two never overlap.
    const startDate = addDays(current.duration.endDate, 1)
    programs.put(startNextMesocycle(current, { ...draft, startDate }))
  }
}

interface Days {
  since: string
  today: string
}

function goOn(seed: AthleteSeed, program: ProgramRow | undefined, days: Days): void {
  if (!program) return
  const trainer = trainers.get(program.trainerId)
  const { clientId } = program
  const trainerName = trainer ? fullName(trainer) : ''
  const key = `${seed.key} ${days.since}` // a new random sequence for each period
  goOnTraining(new Athlete({ ...seed, key }), program, {
    ...days,
    clientId,
    trainerName,
    trainsToday: trainsToday.includes(seed.key),
  })
}

/** Continues the client's current program, which may have been changed. */
export function goOnWithProgram(person: Person, days: Days): void {
  // The program is chosen by the first day of the period, not by today, so one that ends within
  // the period is still continued.
  goOn(athleteOf(person), activeProgramOf(clientId(person.key), days.since), days)
}

export function goOnWithOwnTraining(trainer: Trainer, days: Days): void {
  const program = programs.find(
    (program) =>
      program.clientId === null &&
      program.trainerId === trainer.id &&
      statusOn(program, days.since) === 'Active',
  )
  goOn(trainerAsAthlete(fullName(trainer)), program, days)
}
