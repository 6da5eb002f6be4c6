/*
 * Checks which equipment id means the own body, and how label tables become options.
 */
import { expect, test } from 'vitest'

import { isBodyweightEquipment } from './exercise'
import { labelOptions } from './labels'
import { SCHEDULE_MODE_OPTIONS } from './schedule'

test('only one kind of equipment is the own body', () => {
  expect([5, 15, 0, null, undefined].map(isBodyweightEquipment)).toEqual([
    true,
    false,
    false,
    false,
    false,
  ])
})

test('options of a label table ascend by id', () => {
  // Ids are compared as numbers; as texts, "10" would come before "2".
  expect(labelOptions({ 10: 'десять', 2: 'два' }).map((option) => option.id)).toEqual([2, 10])
  expect(SCHEDULE_MODE_OPTIONS[0]).toEqual({ id: 1, label: 'По дням недели' })
})
