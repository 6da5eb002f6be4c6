/*
 * Renders the table for different kinds of exercise and compares its whole text, header row
 * included. Each case gives the props and the expected rows, with the cells of a row joined by
 * `|`, so a missing column and an empty one can be told apart.
 */
import { expect, test } from 'vitest'
import { render } from 'vitest-browser-vue'
import { h } from 'vue'

import { emptyPrescription } from '@/domain/prescription'
import { TooltipProvider } from '@/ui/tooltip'

import { benchPress, ownSet } from './entry.fixture'
import ReadOnlyPrescriptionTable from './ReadOnlyPrescriptionTable.vue'

type Props = InstanceType<typeof ReadOnlyPrescriptionTable>['$props']

const nothing = emptyPrescription()
const { prescription } = benchPress
const noWeight = { ...prescription, weight: null }
/**
 * The single interval of this entry is expected without its 60 seconds of rest, while two
 * intervals show "1 мин" after both.
 */
const rowing = {
  ...benchPress,
  exerciseTypeId: 2,
  prescription: { ...nothing, durationSeconds: 300, targetHrMin: 120, restSeconds: 60 },
} as const
const stretch = { ...benchPress, exerciseTypeId: 3 } as const

/**
 * Nothing between two bars means a cell without text. With the RPE and RIR columns switched off,
 * "Вес|||Отдых" still has their two empty cells, whereas `hasLoads: false` removes weight, RPE and
 * RIR altogether and leaves three columns. For intervals it also drops the pulse: 300 seconds and
 * 1500 metres become "5мин|1.5 км" with no 120.
 */
const CASES: [name: string, props: Props, rows: string[]][] = [
  [
    'sets of their own, whatever their number should be',
    {
      entry: {
        ...benchPress,
        individualSetPrescriptions: [
          ownSet(1, { weight: 90, rpe: 8, rir: 0 }),
          ownSet(2, { intensityTechniqueId: 1 }),
        ],
      },
    },
    [
      'Подход|Повт.|Вес|RPE|RIR|Отдых',
      '1|8-12|90|8|0|2 мин',
      // Drop sets have no rest before them.
      '2|8-12|80|--|--|',
    ],
  ],
  [
    'a body that is its own weight, without effort',
    {
      entry: { ...benchPress, equipmentTypeId: 5, prescription: { ...noWeight, sets: 1 } },
      showRpeCol: false,
      showRirCol: false,
    },
    ['Подход|Повт.|Вес|||Отдых', '1|8-12|Свой вес|||2 мин'],
  ],
  [
    'no weight at all: the other columns keep their places',
    { entry: { ...benchPress, prescription: { ...noWeight, sets: 1 } } },
    ['Подход|Повт.||RPE|RIR|Отдых', '1|8-12||--|--|2 мин'],
  ],
  [
    'a blueprint without loads',
    { entry: { ...benchPress, prescription: { ...prescription, sets: 1 } }, hasLoads: false },
    ['Подход|Повт.|Отдых', '1|8-12|2 мин'],
  ],
  ['one interval', { entry: rowing }, ['№Подход|Время|Пульс', '1|5мин|120']],
  [
    'intervals of a blueprint',
    {
      entry: { ...rowing, prescription: { ...rowing.prescription, sets: 2, distanceMeters: 1500 } },
      hasLoads: false,
    },
    ['№Подход|Время|Расст.|Отдых', '1|5мин|1.5 км|1 мин', '2|5мин|1.5 км|1 мин'],
  ],
  [
    'a hold',
    { entry: { ...stretch, prescription: { ...nothing, holdSeconds: 30, restSeconds: 30 } } },
    ['Подход|Удержание||||', '1|30с||||'],
  ],
  [
    'repeated mobility work',
    {
      entry: {
        ...stretch,
        prescription: { ...nothing, sets: 2, repsMin: 10, repsMax: 10, restSeconds: 30 },
      },
    },
    ['Подход|Повт.||||Отдых', '1|10-10||||30с', '2|10-10||||30с'],
  ],
]

test.each(CASES)('shows %s', async (_, props, expected) => {
  const { container } = await render(() =>
    h(TooltipProvider, () => h(ReadOnlyPrescriptionTable, props)),
  )
  // Takes header and data cells alike. `textContent` joins all the text in a cell, whether CSS
  // shows it or not, hence headers such as "№Подход".
  const rows = [...container.querySelectorAll('tr')].map((row) =>
    [...row.children].map((cell) => cell.textContent?.trim()).join('|'),
  )
  expect(rows).toEqual(expected)
})
