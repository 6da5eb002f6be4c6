import { expect, test } from 'vitest'

import type { EngagementBreakdownItem } from '@/domain/client'

import { describePart, formatChange } from './engagement'

test.each([
  ['compliance', 0.666, '67% выполнено'],
  ['compliance', null, 'нет программы'],
  ['check_in_timeliness', 0.895, 'вовремя'],
  ['check_in_timeliness', 0.6, 'с опозданием'],
  ['check_in_timeliness', 0.594, 'поздно или пропуски'],
  ['set_completeness', 1, '100% подходов с reps'],
] as const)('%s of %s reads "%s"', (key, value, text) => {
  const item: EngagementBreakdownItem = { key, value, contributionPoints: 0, weight: 50 }
  expect(describePart(item).text).toBe(text)
})

test.each([
  [41, 44, '-3'],
  [44, 41, '+3'],
  [44, 44, '0'],
  [44, null, ''],
])('a score of %s after %s has changed by "%s"', (score, previousScore, change) => {
  expect(formatChange({ score, previousScore, zone: 'low', breakdown: [] })).toBe(change)
})
