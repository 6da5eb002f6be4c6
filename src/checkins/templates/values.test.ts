/*
 * Checks which template values are reported as faulty, and that points survive the way into the
 * form and back in their order.
 */
import { expect, test } from 'vitest'

import { CheckInMetricType } from '@/domain/checkin'

import { createField, findFaults, toContent, toValues } from './values'

const { Weight, Measurements, Photo, Custom } = CheckInMetricType

// Each row gives the field types, the chosen points and the names of the values at fault.
test.each<[string, number[], number[], string[]]>([
  ['one of each', [Weight, Measurements, Photo, Custom, Custom], [2], []],
  ['two weights', [Weight, Custom, Weight], [], ['fields']],
  ['two fields for photos', [Photo, Photo], [], ['fields']],
  ['points that nobody asks for', [Weight], [2], ['measurementPointIds']],
])('%s', (_, typeIds, measurementPointIds, expected) => {
  // Labels are needed, since fields without one are not counted as repeated.
  const fields = typeIds.map((typeId) => ({ ...createField(), label: 'Поле', typeId }))
  const faults = Object.entries(findFaults({ name: 'Отчёт', fields, measurementPointIds }))
  expect(faults.flatMap(([name, fault]) => (fault ? name : []))).toEqual(expected)
})

test('points keep the order in which they were ticked', () => {
  const measurementPoints = [{ pointId: 7 }, { pointId: 2 }]
  const values = toValues({ id: 'week', name: 'Неделя', fields: [], measurementPoints })
  expect(toContent(values).measurementPointIds).toEqual([7, 2])
})
