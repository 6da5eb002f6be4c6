/*
 * Holds the texts of three check-in templates and writes them to the template table, either all of
 * them for both seeded trainers or just the weekly one for a given trainer. Both ways end in
 * putTemplate, which turns the short tuples into complete fields. Template ids are derived from
 * the trainer and the kind's key, so templateFor can work out an id without searching the table.
 */
import { type CheckinTemplateField, CheckInMetricType } from '@/domain/checkin'

import { addDays } from '../dates'
import { idFor } from '../ids'
import { trainerId, type Rhythm } from '../seeds/person'
import { checkInTemplates, type CheckInTemplateRow } from './checkIns'

const { Weight, Measurements, Photo, Question, Custom, Video } = CheckInMetricType

type Field = [label: string, typeId: number, required: boolean]

/**
 * The weekly kind must stay first, because seedFirstTemplate takes the first entry. The keys are
 * part of the template ids, so renaming one also changes what templateFor has to return.
 */
const kinds: { key: string; name: string; fields: Field[]; points: number[] }[] = [
  {
    key: 'weekly',
    name: 'Еженедельный чек-ин',
    fields: [
      ['Вес утром натощак', Weight, true],
      ['Замеры', Measurements, false],
      ['Фото', Photo, false],
      ['Сон, от 1 до 10', Custom, true],
      ['Энергия, от 1 до 10', Custom, true],
      ['Как самочувствие, сон и аппетит?', Question, true],
    ],
    points: [1, 2, 3, 5],
  },
  {
    key: 'monthly',
    name: 'Отчёт за месяц',
    fields: [
      ['Вес', Weight, true],
      ['Все замеры', Measurements, true],
      ['Фото', Photo, true],
      ['Видео приседа сбоку', Video, false],
      ['Что получилось, а что мешало?', Question, true],
    ],
    points: [1, 2, 3, 4, 5, 6, 7, 8, 9],
  },
  {
    key: 'daily',
    name: 'Подготовка к сцене: каждый день',
    fields: [
      ['Вес', Weight, true],
      ['Сон, часов', Custom, true],
      ['Самочувствие', Question, false],
    ],
    points: [],
  },
]

type Kind = (typeof kinds)[number]

function putTemplate(
  id: string,
  trainerId: string,
  { name, fields, points }: Kind,
  createdOnUtc: string,
): CheckInTemplateRow {
  // The place in the tuple list sets both the field's id and its order: index 0 gives order 1.
  // Moving a field in the list therefore moves its id as well.
  return checkInTemplates.put({
    id,
    trainerId,
    name,
    fields: fields.map(([label, typeId, required], index): CheckinTemplateField => ({
      id: idFor(id, index),
      label,
      typeId,
      order: index + 1,
      required,
    })),
    measurementPoints: points.map((pointId) => ({ pointId })),
    createdOnUtc,
  })
}

/** Creates a template for weekly check-ins, for a trainer who has no template yet. */
export function seedFirstTemplate(trainerId: string): CheckInTemplateRow | undefined {
  const [weekly] = kinds
  // This id has no kind key in it, unlike those from seedCheckInTemplates, so templateFor doesn't
  // lead to it.
  const id = idFor('check-in template', trainerId)
  return weekly && putTemplate(id, trainerId, weekly, new Date().toISOString())
}

/**
 * No kind has the key biweekly, so that rhythm shares the weekly template. Other rhythms are used
 * as the key unchanged.
 */
export function templateFor(trainer: 'marina' | 'timur', rhythm: Rhythm): string {
  return idFor('check-in template', trainer, rhythm === 'biweekly' ? 'weekly' : rhythm)
}

export function seedCheckInTemplates(today: string): void {
  // All seeded templates share one creation time, 09:00 UTC 149 days before today.
  const createdOnUtc = `${addDays(today, -149)}T09:00:00.000Z`
  for (const trainer of ['marina', 'timur'] as const) {
    for (const kind of kinds) {
      const id = idFor('check-in template', trainer, kind.key)
      putTemplate(id, trainerId(trainer), kind, createdOnUtc)
    }
  }
}
