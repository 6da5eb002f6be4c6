/*
 * Checks the wording of engagement parts and score changes through plain function calls, then
 * renders the details component with a zone, trend and part key outside the declared types.
 */
import { expect, test } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'

import type { EngagementBreakdownItem, EngagementScore } from '@/domain/client'

import { describePart, formatChange } from './engagement'
import EngagementDetails from './EngagementDetails.vue'

// The values near the limits show that thresholds apply to the rounded percentage: 0.895 becomes
// 90 and is on time, 0.594 becomes 59 and is late.
test.each([
  ['compliance', 0.666, '67% выполнено'],
  ['compliance', null, 'нет программы'],
  ['check_in_timeliness', 0.895, 'вовремя'],
  ['check_in_timeliness', 0.6, 'с опозданием'],
  ['check_in_timeliness', 0.594, 'поздно или пропуски'],
  ['set_completeness', 1, '100% подходов с reps'],
] as const)('%s of %s reads "%s"', (key, value, text) => {
  const item: EngagementBreakdownItem = { key, value, contributionPoints: 0, weight: 50 }
  expect(describePart(item)?.text).toBe(text)
})

test.each([
  [41, 44, '-3'],
  [44, 41, '+3'],
  [44, 44, '0'],
  [44, null, ''],
])('a score of %s after %s has changed by "%s"', (score, previousScore, change) => {
  expect(formatChange({ score, previousScore, zone: 'low', breakdown: [] })).toBe(change)
})

test('a zone, a trend and a part that a later service has added are shown plainly', async () => {
  const part = (key: string) => ({ key, value: 1, contributionPoints: 9, weight: 10 })
  const score = { score: 61, previousScore: 58, zone: 'odd', trend: 'odd' }
  // `JSON.parse` returns `any`, which lets the undeclared values through the type checker.
  const data: EngagementScore = JSON.parse(
    JSON.stringify({ ...score, breakdown: [part('odd'), part('compliance')] }),
  )
  await render(EngagementDetails, { props: { data } })
  await expect.element(page.getByText('61 Н/Д')).toBeVisible()
  // The locator has to match exactly one element, so this also checks that the part `odd` gets no
  // list item.
  await expect.element(page.getByRole('listitem')).toHaveTextContent('Тренировки9/10')
})
