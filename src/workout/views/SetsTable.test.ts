/*
 * Renders the table for each exercise type and compares its visible text, row by row, with plain
 * strings. A case gives only the fields of a set that matter, and the fixture fills in the rest.
 */
import { expect, test } from 'vitest'
import { render } from 'vitest-browser-vue'

import type { RecordedSet } from '@/domain/workout'

import { createSet } from '../sets.fixture'
import SetsTable from './SetsTable.vue'

const SIMPLE = { feedbackModeId: 1 } as const

/**
 * Type 1 is strength, 2 cardio and 3 mobility. Cells are joined by a bar, the heading row comes
 * first and a total, if any, last. In the first case the volume is 60 × 10 + 62.5 × 8 = 1100, and
 * the RPE of 8 stays hidden because its set uses the simple scale.
 */
const CASES: [name: string, typeId: 1 | 2 | 3, sets: Partial<RecordedSet>[], rows: string[]][] = [
  [
    'strength by the simple scale, which takes the place of numbers',
    1,
    [
      { ...SIMPLE, weight: 60, reps: 10, difficulty: 3, rpe: 8 },
      { ...SIMPLE, weight: 62.5, reps: 8, difficulty: 5, isMaxWeightPr: true },
    ],
    [
      'Подход|Вес, кг|Повт.|Тяжесть',
      '1|60|10|3/5 · ощутимо',
      '2|62.5🏆Новый рекорд: максимальный вес|8|5/5 · на пределе',
      'Объём: 1 100 кг',
    ],
  ],
  [
    'strength by numbers, as far as they were entered',
    1,
    [{ weight: 0, reps: 10, rir: 0 }, { reps: 8 }],
    ['Подход|Вес, кг|Повт.|RIR', '1|0|10|0', '2|—|8|—', 'Объём: 0 кг'],
  ],
  [
    'cardio with what was measured',
    2,
    [
      { durationSeconds: 3725, avgHr: 120, maxHr: 150 },
      { durationSeconds: 0, distanceMeters: 2500 },
    ],
    [
      'Подход|Время|Расст.|Пульс',
      '1|1ч 2мин 05с|—|120-150',
      '2|—|2.5 км|—',
      'Всего: 1ч 2мин 05с · 2.5 км',
    ],
  ],
  ['cardio without time', 2, [{ distanceMeters: 850 }], ['Подход|Расст.', '1|850 м', '· 850 м']],
  [
    'mobility that was held once',
    3,
    [{ holdSeconds: 30, isMaxHoldPr: true }, { reps: 12 }],
    ['Подход|Удержание', '1|30с🏆Новый рекорд: максимум удержания', '2|—'],
  ],
  ['mobility in repetitions', 3, [{ reps: 12 }], ['Подход|Повторения', '1|12']],
]

test.each(CASES)('shows %s', async (_, exerciseTypeId, changes, expected) => {
  // Sets are numbered from 1, as the first column shows.
  const sets = changes.map((set, index) => createSet({ setNumber: index + 1, ...set }))
  const { container } = await render(SetsTable, { props: { exerciseTypeId, sets } })
  // Table rows are split into cells, while a paragraph, which holds the total, is taken whole.
  // Collapsing white space also turns non-breaking spaces into plain ones, so the expected strings
  // can be typed normally.
  const rows = [...container.querySelectorAll('tr, p')].map((row) =>
    [...(row.matches('tr') ? row.children : [row])]
      .map(({ textContent }) => textContent?.replace(/\s+/g, ' ').trim())
      .join('|'),
  )
  expect(rows).toEqual(expected)
})
