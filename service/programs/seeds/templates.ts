/*
 * Turns the compact plan seeds into full template rows. `planTemplate` goes down from plan to day
 * to exercise, and each level derives its ids from the id above it. Only `seedTemplate` stores the
 * result; the other functions just build it.
 */
import { ScheduleMode } from '@/domain/schedule'
import { arrange } from '@/domain/supersets'

import { exerciseId } from '../../exercises/seeds'
import { idFor } from '../../ids'
import { addAlternative } from '../alternatives'
import { planExercise, type PlannedDay, type PlannedExercise, type TemplateRow } from '../plan'
import { templates } from '../programs'
import type { DaySeed, ExerciseSeed, PlanSeed } from './planning'

/**
 * Derived from the trainer and the plan's name, so renaming a plan changes its id, and one
 * trainer's plans need different names.
 */
export function templateId(trainerId: string, plan: PlanSeed): string {
  return idFor('template', trainerId, plan.name)
}

function plan(trainerId: string, id: string, seed: ExerciseSeed): PlannedExercise {
  const { name, note = null, instead = [], ...work } = seed
  const exercise = { ...planExercise(id, exerciseId(trainerId, name), work), note }
  // Each alternative is added to the result of the previous step, so they keep the order of the
  // seed. A plain name has no work of its own and passes null.
  return instead.reduce<PlannedExercise>((planned, other) => {
    const own = typeof other === 'string' ? null : other
    const otherName = own?.name ?? String(other)
    return addAlternative(planned, {
      id: idFor(id, otherName),
      exerciseId: exerciseId(trainerId, otherName),
      ownWork: own && {
        prescription: own.prescription,
        intensityTechniqueId: own.intensityTechniqueId,
        individualSetPrescriptions: own.individualSetPrescriptions,
      },
    })
  }, exercise)
}

/**
 * The order of 0 is a placeholder that `planTemplate` replaces with the position from 1. A lone
 * exercise and a superset both become a list, but only members of a superset share a group id.
 */
function planDay(trainerId: string, id: string, day: DaySeed, isByWeekday: boolean): PlannedDay {
  return {
    id,
    name: day.name,
    order: 0,
    dayOfWeek: isByWeekday ? day.when : null,
    timesPerWeek: isByWeekday ? null : day.when,
    exercises: arrange(
      day.exercises.flatMap((block, index) =>
        [block].flat().map((seed) => ({
          ...plan(trainerId, idFor(id, index, seed.name), seed),
          exerciseGroupId: Array.isArray(block) ? idFor(id, index) : null,
        })),
      ),
    ),
  }
}

export function planTemplate(trainerId: string, seed: PlanSeed, createdOnUtc: string): TemplateRow {
  const id = templateId(trainerId, seed)
  const { days, ...settings } = seed
  const isByWeekday = seed.scheduleModeId === ScheduleMode.Weekdays
  return {
    ...settings,
    id,
    trainerId,
    trainingDays: days.map((day, index) => ({
      ...planDay(trainerId, idFor(id, index), day, isByWeekday),
      order: index + 1,
    })),
    createdOnUtc,
  }
}

export function seedTemplate(trainerId: string, seed: PlanSeed, createdOnUtc: string): TemplateRow {
  return templates.put(planTemplate(trainerId, seed, createdOnUtc))
}
