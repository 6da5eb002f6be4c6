/*
 * Ties the field types of a check-in form to their step components and to the rules for leaving a
 * step. The form's fields give the order of steps; the view and the permission to go on are both
 * looked up in one table by the field's type id. A type without a row has no view and holds nobody
 * back.
 */
import type { Component } from 'vue'

import { CheckInMetricType, type CheckinForm, type CheckinTemplateField } from '@/domain/checkin'
import { findRow } from '@/domain/labels'

import AnswerStep from './AnswerStep.vue'
import FilmStep from './FilmStep.vue'
import MeasurementStep from './MeasurementStep.vue'
import PhotoStep from './PhotoStep.vue'
import type { StepProps } from './stepProps'
import type { CheckinEntry } from './useCheckinEntry'
import WeightStep from './WeightStep.vue'

interface StepKind {
  view: Component<StepProps>
  isAnswered: (step: StepProps) => boolean
  /**
   * Left out by kinds that upload nothing; the optional call then gives undefined, which counts as
   * not busy.
   */
  isBusy?: (entry: CheckinEntry) => boolean
}

const ANSWER: StepKind = {
  view: AnswerStep,
  isAnswered: ({ entry, field }) => Boolean(entry.draft.answers.value.get(field.id)?.trim()),
}

const KINDS: Readonly<
  Record<(typeof CheckInMetricType)[keyof typeof CheckInMetricType], StepKind>
> = {
  [CheckInMetricType.Weight]: {
    view: WeightStep,
    // A missing weight and a 0 both count as unanswered, just as the submission sends null for
    // either.
    isAnswered: ({ entry }) => (entry.draft.weight.value ?? 0) > 0,
  },
  [CheckInMetricType.Measurements]: {
    view: MeasurementStep,
    // One girth above 0 is enough. The draft's keys are text cut from part names, hence
    // String(id).
    isAnswered: ({ entry, form }) =>
      form.measurementPointIds.some((id) => (entry.draft.girths.value.get(String(id)) ?? 0) > 0),
  },
  [CheckInMetricType.Photo]: {
    view: PhotoStep,
    isAnswered: ({ entry }) => entry.photos.takenSlots.value.length > 0,
    isBusy: ({ photos }) => photos.isUploading.value,
  },
  [CheckInMetricType.Question]: ANSWER,
  [CheckInMetricType.Custom]: ANSWER,
  [CheckInMetricType.Video]: {
    view: FilmStep,
    isAnswered: ({ entry }) => entry.films.count.value > 0,
    isBusy: ({ films }) => films.isUploading.value,
  },
}

/** The steps in the template's order. Skips measurements without any points, which would be empty. */
export const listSteps = ({ fields, measurementPointIds }: CheckinForm): CheckinTemplateField[] =>
  fields
    .filter(
      ({ typeId }) => typeId !== CheckInMetricType.Measurements || measurementPointIds.length > 0,
    )
    .toSorted((a, b) => a.order - b.order)

/** Undefined for field types that this version doesn't know. */
export const findStepView = ({ typeId }: CheckinTemplateField) => findRow(KINDS, typeId)?.view

/**
 * A running upload holds back even an optional step, while a missing answer holds back only a
 * required one.
 */
export function mayLeaveStep(step: StepProps): boolean {
  const kind = findRow(KINDS, step.field.typeId)
  if (!kind) return true
  return !kind.isBusy?.(step.entry) && (!step.field.required || kind.isAnswered(step))
}
