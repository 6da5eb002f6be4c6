/*
 * Runs small tables written as text through the whole recognition and compares the outcome with
 * short lines of text. `recognise` builds the sheets and calls the real code, and `describe`
 * prints an exercise compactly, so that a case shows its table next to the expected days. The
 * first group of cases must give days and no problem, the second a problem and no days.
 */
import { expect, test } from 'vitest'

import { recogniseProgram } from './program'
import type { RecognisedExercise } from './rows'

/** Sheets by name, their cells divided by "|". */
function recognise(sheets: Record<string, string>) {
  // Empty cells become null, and a line with nothing but "|" becomes a row of nulls, which stands
  // for an empty row. The outer `trim` removes blank lines around the table, not those inside it.
  const content = Object.entries(sheets).map(([name, text]) => ({
    name,
    rows: text
      .trim()
      .split('\n')
      .map((row) => row.split('|').map((cell) => cell.trim() || null)),
    columnCount: 9,
  }))
  // These two names play the part of the library. A known name can count as an exercise even when
  // its row gives no sets.
  return recogniseProgram({ sheets: content }, (name) => ['Планка', 'Бег'].includes(name))
}

/**
 * Three sets of 8 to 10 with 80 kg print as "3x8-10 80кг". Sets without repetitions leave a bare
 * "3x", as in the expected line for «Планка».
 */
function describe({ name, work, note }: RecognisedExercise): string {
  const { sets, reps, weights, seconds, meters, restSeconds, rpe } = work
  const ranges = reps.map(([min, max]) => (min === max ? min : `${min}-${max}`)).join('/')
  const facts = [
    name,
    sets && `${sets}x${ranges}`,
    weights.length > 0 && `${weights.join('/')}кг`,
    seconds && `${seconds}с`,
    meters && `${meters}м`,
    restSeconds && `отдых ${restSeconds}`,
    rpe && `RPE ${rpe}`,
    note && `(${note})`,
  ]
  return facts.filter(Boolean).join(' ')
}

// Two cases depend on where the first week ends. In the journal, 01.09.2026 and 08.09.2026 are
// both Tuesdays, so the second date brings back a known day and its 4x6 is left out. In the weeks
// one below the other, «Неделя 2» doesn't end the reading, as a heading without a day key is
// passed over below a named day; the return of «Тренировка А» does. The repetitions "08.10.2026"
// are read as the range 8-10.
test.each([
  [
    'columns with headers, a title and a heading for each day',
    {
      Лист1: `
        Программа на массу
        |
        День 1. Ноги
        №|Упражнение|Подходы|Повторы|Вес, кг|Отдых|Комментарий
        1|Приседания|4|8-10|62,5|2 мин|Пауза внизу
        2|Планка|3|40 сек||30|
        |
        День 2. Верх (пн)
        №|Упражнение|Подходы|Повторы|Вес, кг|Отдых|Комментарий
        1|Жим лёжа|3|12/10/8|40/45/50|90 сек|
        2|Подтягивания|4|до отказа||1:30|`,
    },
    {
      'День 1. Ноги': [
        'Приседания 4x8-10 62.5кг отдых 120 (Пауза внизу)',
        'Планка 3x 40с отдых 30',
      ],
      'День 2. Верх (пн)': [
        'Жим лёжа 3x12/10/8 40/45/50кг отдых 90',
        'Подтягивания 4x отдых 90 (до отказа)',
      ],
    },
  ],
  [
    'a sheet for each day, sets and repetitions in one cell, written in many ways',
    {
      Низ: `
        Упражнения|Подходы х повторы|Рабочий вес
        Присед|3х8-10|80 кг
        Выпады|3 x 12|2х6 кг
        Жим ногами|4*15|100
        Мост|3 по 20|
        Румынская тяга|3 подхода по 10-12 повторений|40
        Становая|100х5х3|
        Тяга сумо|5x5x90|`,
      Верх: `
        Упражнения|Подходы х повторы|Рабочий вес
        Жим|3х10 на каждую руку|12`,
    },
    {
      Низ: [
        'Присед 3x8-10 80кг',
        'Выпады 3x12 6кг (Вес: 2х6 кг)',
        'Жим ногами 4x15 100кг',
        'Мост 3x20',
        'Румынская тяга 3x10-12 40кг',
        'Становая 3x5 100кг',
        'Тяга сумо 5x5 90кг',
      ],
      Верх: ['Жим 3x10 12кг (3х10 на каждую руку)'],
    },
  ],
  [
    'weeks side by side, days in a merged column: the first week counts',
    {
      Цикл: `
        День|Упражнение|Неделя 1||Неделя 2|
        ||Подходы|Вес|Подходы|Вес
        Понедельник|Присед|5х5|110|5х4|117,5
        |Жим|5х5|80|5х4|85
        Среда|Тяга|4х4|140|4х3|150`,
    },
    { Понедельник: ['Присед 5x5 110кг', 'Жим 5x5 80кг'], Среда: ['Тяга 4x4 140кг'] },
  ],
  [
    'loads by week beside the sets, days named by their muscles',
    {
      Таблица: `
        Упражнение|Подходы|Повторения|1 неделя|2 неделя
        Ноги + плечи
        Присед|3|08.10.2026|60|65
        Спина
        Тяга|4|10|40|42,5
        Итого|7||100|107,5`,
    },
    { 'Ноги + плечи': ['Присед 3x8-10 60кг'], Спина: ['Тяга 4x10 40кг'] },
  ],
  [
    'days side by side, and more of them below',
    {
      План: `
        Пн||Ср|
        Присед|4х10|Жим 60 кг 4х8|
        Выпады|3х12||
        Пт||Сб|
        Тяга|5х5|Бег|30 мин`,
    },
    {
      Пн: ['Присед 4x10', 'Выпады 3x12'],
      Ср: ['Жим 4x8 60кг'],
      Пт: ['Тяга 5x5'],
      Сб: ['Бег 1800с'],
    },
  ],
  [
    'weeks one below the other',
    {
      Лист1: `
        Неделя 1
        Тренировка А|Подходы|Повторы
        Присед|3|8
        Тренировка Б|Подходы|Повторы
        Жим|3|8
        Неделя 2
        Тренировка А|Подходы|Повторы
        Присед|3|10`,
      'Неделя 3': 'Присед 5х5',
    },
    { 'Тренировка А': ['Присед 3x8'], 'Тренировка Б': ['Жим 3x8'] },
  ],
  [
    'plain lines without any header',
    {
      Таблица: `
        Понедельник
        Разминка
        1. Жим лёжа — 3х10 60 кг, отдых 2 мин
        2) Тяга блока: 4x12
        Бег|20 мин
        Растяжка 10 минут
        Обед 40 мин
        не забыть воду
        Среда
        Приседания|3х8|50 кг|2 мин|Спина прямая`,
    },
    {
      Понедельник: [
        'Жим лёжа 3x10 60кг отдых 120',
        'Тяга блока 4x12',
        'Бег 1200с',
        'Растяжка 600с',
      ],
      Среда: ['Приседания 3x8 50кг отдых 120 (Спина прямая)'],
    },
  ],
  [
    'a journal of weeks by date, with totals and loads that refer to others',
    {
      Сентябрь: `
        Дата|Упр.|Кол-во подх.|Повт.|Вес
        01.09.2026|A. Присед|4|8|+5 кг
        |Жим|3|10|80%
        Итого||7||1200
        03.09.2026|Тяга|3|15+15+15|40
        |Бег 20 мин|||
        08.09.2026|Присед|4|6|65`,
    },
    {
      Вторник: ['Присед 4x8 (Вес: +5 кг)', 'Жим 3x10 (Вес: 80%)'],
      Четверг: ['Тяга 3x15 40кг (15+15+15)', 'Бег 1200с'],
    },
  ],
])('recognises %s', (_, sheets, expected) => {
  const { days = [], problem } = recognise(sheets)
  expect(problem).toBeUndefined()
  // The days become an object keyed by name, so their order isn't compared and days of the same
  // name would collapse into the last one. The order of exercises within a day does count.
  expect(Object.fromEntries(days.map((day) => [day.name, day.exercises.map(describe)]))).toEqual(
    expected,
  )
})

/**
 * Nine different day keys: no day comes back, so the reading isn't ended early and the limit of
 * seven is exceeded.
 */
const manyDays = Array.from({ length: 9 }, (_, at) => `День ${at + 1}\nЖим 3х8`).join('\n')

// The cases reach different checks, which run in a fixed order. «Присед» with 1 and 2 under
// «Подход» is read as one set and then two, the sign of sets in separate rows. The forty rows of
// «Жим» repeat a name too, but with 3 sets each, so they pass that check and fail at the limit of
// 30 exercises a day.
test.each([
  ['measurements', 'Дата|Вес, кг|Талия\n12.01|70,4|74\n26.01|69,8|73', 'не нашлось упражнений'],
  ['a daily routine', 'Подъём|7:00\nОбед|30 мин\nПрогулка|18:00', 'не нашлось упражнений'],
  ['a letter', 'Здравствуйте!\nХочу похудеть к лету, занималась 3 года.', 'не нашлось упражнений'],
  [
    'exercises alone',
    'Упражнение|Подходы|Повторы\nПланка||\nБег||',
    'сколько подходов и повторов у упражнений: «Планка», «Бег»',
  ],
  [
    'sets in rows of their own',
    'Упражнение|Подход|Повторы|Вес\nПрисед|1|10|60\n|2|8|70',
    'Подходы упражнения «Присед» записаны отдельными строками',
  ],
  [
    'a column for each set',
    'Упражнение|Подход 1|Подход 2\nПрисед|10х20|8х25',
    'сколько подходов и повторов у упражнений: «Присед»',
  ],
  ['a journal of many days', manyDays, 'больше семи тренировок (9)'],
  ['a catalogue', 'Жим 3х8\n'.repeat(40), 'получилось 40 упражнений'],
])('says what is missing in %s', (_, text, reason) => {
  expect(recognise({ Лист1: text })).toEqual({ problem: expect.stringContaining(reason) })
})
