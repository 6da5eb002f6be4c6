import { expect, test } from 'vitest'

import { CheckInMetricType } from '@/domain/checkin'

import { createField, findFaults, toContent, toValues } from './values'

const { Weight, Measurements, Photo, Custom } = CheckInMetricType

test.each<[string, number[], number[], string[]]>([
  ['one of each', [Weight, Measurements, Photo, Custom, Custom], [2], []],
  ['two weights', [Weight, Custom, Weight], [], ['fields']],
  ['two fields for photos', [Photo, Photo], [], ['fields']],
  ['points that nobody asks for', [Weight], [2], ['measurementPointIds']],
])('%s', (_, typeIds, measurementPointIds, expected) => {
  const fields = typeIds.map((typeId) => ({ ...createField(), label: 'Поле', typeId }))
  const faults = Object.entries(findFaults({ name: 'Отчёт', fields, measurementPointIds }))
  expect(faults.flatMap(([name, fault]) => (fault ? name : []))).toEqual(expected)
})

test('a saved template keeps its fields in their order, and the points as they were ticked', () => {
  const field = (label: string, order: number) => ({ ...createField(), id: label, label, order })
  const fields = [field('Сон', 3), field('Вес', 1), field('Фото', 2)]
  const measurementPoints = [{ pointId: 7 }, { pointId: 2 }]
  const content = toContent(toValues({ id: 'week', name: 'Неделя', fields, measurementPoints }))
  expect(content.fields.map(({ label, order }) => [label, order])).toEqual([
    ['Вес', 1],
    ['Фото', 2],
    ['Сон', 3],
  ])
  expect(content.measurementPointIds).toEqual([7, 2])
})
