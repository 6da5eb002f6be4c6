/*
 * Defines ready-made plans for everyday goals as plain data, built with the helpers from
 * `planning`. The seeding code turns them into templates, finding exercises by name and taking the
 * order of days from their position in the list. Exercise names must therefore match the exercise
 * library exactly, and a plan's name is part of its template id. Other seeds refer to these very
 * objects and use them as map keys, so a plan should not be copied.
 */
import { ClientFeedbackMode } from '@/domain/program'
import { ScheduleMode } from '@/domain/schedule'

import { cardio, hold, lift, type PlanSeed, repeat } from '../planning'

/**
 * With the weekday schedule, `when` is a day of the week, so each session happens once a week.
 * `lift` reads '3x8-12' as 3 sets of 8 to 12 repetitions, here with 90 seconds of rest. `repeat`
 * with 2 and 8 means 2 sets of exactly 8, and `hold` with 3 and 25 means 3 sets of 25 seconds;
 * both rest 30 seconds.
 */
export const firstSteps: PlanSeed = {
  name: 'Всё тело: первые шаги',
  splitId: 1,
  scheduleModeId: ScheduleMode.Weekdays,
  clientFeedbackModeId: ClientFeedbackMode.Simple,
  days: [
    {
      name: 'День 1',
      when: 1,
      exercises: [
        repeat('Кошка-корова', 2, 8),
        lift('Приседания с гантелью у груди', '3x8-12', 90, {
          instead: ['Приседания на скамью'],
        }),
        lift('Тяга горизонтального блока', '3x10-12', 90),
        lift('Жим гантелей лёжа', '3x8-12', 90, { instead: ['Отжимания с колен'] }),
        hold('Планка', 3, 25),
      ],
    },
    {
      name: 'День 2',
      when: 3,
      exercises: [
        lift('Румынская тяга с гантелями', '3x8-12', 90, {
          note: 'Следить за поясницей: округляет на последних повторах.',
        }),
        lift('Тяга верхнего блока к груди', '3x10-12', 90),
        lift('Жим гантелей сидя', '3x10-12', 90),
        lift('Ягодичный мост', '3x12-15', 60),
        cardio('Ходьба в горку на дорожке', 12, [110, 130]),
      ],
    },
    {
      name: 'День 3',
      when: 5,
      exercises: [
        lift('Жим ногами', '3x10-12', 120),
        lift('Тяга гантели в наклоне', '3x10-12', 60),
        lift('Жим от груди в тренажёре', '3x10-12', 90),
        repeat('Мёртвый жук', 3, 8),
        hold('Растяжка сгибателей бедра в выпаде', 2, 40),
      ],
    },
  ],
}

/**
 * With the frequency schedule, `when` is the number of sessions a week: 2 of the first day and 1
 * of the second, 3 in total. The nested lists are supersets, in which the first exercise has a
 * shorter rest (30 seconds) than the second (60 or 45).
 */
export const atHome: PlanSeed = {
  name: 'Дома с гантелями, 40 минут',
  splitId: 1,
  scheduleModeId: ScheduleMode.Frequency,
  clientFeedbackModeId: ClientFeedbackMode.Simple,
  days: [
    {
      name: 'Тренировка A',
      when: 2,
      exercises: [
        lift('Приседания с гантелью у груди', '3x12-15', 60),
        [
          lift('Отжимания с колен', '3x8-12', 30, { instead: ['Отжимания от пола'] }),
          lift('Тяга гантели в наклоне', '3x10-12', 60),
        ],
        lift('Ягодичный мост на одной ноге', '3x10-12', 45),
        hold('Боковая планка', 2, 25),
      ],
    },
    {
      name: 'Тренировка B',
      when: 1,
      exercises: [
        lift('Обратные выпады', '3x10-12', 60),
        lift('Румынская тяга с гантелями', '3x10-12', 60),
        [
          lift('Подъём гантелей через стороны', '3x12-15', 30),
          lift('Разведение резины перед собой', '3x12-15', 45),
        ],
        repeat('Птица-собака', 2, 8),
      ],
    },
  ],
}

/**
 * An alternative given by name takes over the work of the exercise it replaces. So 'Ягодичный
 * мост' means 4 sets of 8 to 10 with 120 seconds of rest here, although `firstSteps` prescribes
 * the same exercise as 3 sets of 12 to 15 with 60. The stepper's 12 minutes are stored as 720
 * seconds.
 */
export const glutes: PlanSeed = {
  name: 'Акцент на ягодицы',
  splitId: 2,
  scheduleModeId: ScheduleMode.Weekdays,
  clientFeedbackModeId: ClientFeedbackMode.Simple,
  days: [
    {
      name: 'Ягодицы и квадрицепс',
      when: 1,
      exercises: [
        lift('Ягодичный мост со штангой', '4x8-10', 120, { instead: ['Ягодичный мост'] }),
        lift('Болгарские приседания', '3x8-12', 90),
        lift('Разгибание ног в тренажёре', '3x12-15', 60),
        lift('Шаги в сторону с резиной', '3x15-20', 45),
      ],
    },
    {
      name: 'Верх',
      when: 3,
      exercises: [
        lift('Тяга верхнего блока к груди', '4x10-12', 90),
        lift('Жим гантелей на наклонной скамье', '3x10-12', 90),
        [
          lift('Подъём гантелей через стороны', '3x12-15', 30),
          lift('Тяга каната к лицу', '3x12-15', 60),
        ],
        hold('Планка', 3, 40),
      ],
    },
    {
      name: 'Ягодицы и бицепс бедра',
      when: 5,
      exercises: [
        lift('Румынская тяга со штангой', '4x8-10', 120, {
          instead: ['Румынская тяга с гантелями'],
        }),
        lift('Зашагивания на тумбу', '3x10-12', 90),
        lift('Отведение ноги назад на блоке', '3x12-15', 45),
        lift('Разведение ног в тренажёре', '3x15-20', 45),
        cardio('Степпер', 12, [125, 145]),
      ],
    },
  ],
}

/**
 * `repeat` sets the lower and upper bound to the same number, so 2 and 10 ask for exactly 10
 * repetitions, while '3x12-15' leaves a range. The 15 minutes of cardio become one set of 900
 * seconds with a target heart rate of 105 to 125 and no rest.
 */
export const healthyBack: PlanSeed = {
  name: 'Здоровая спина',
  splitId: 5,
  scheduleModeId: ScheduleMode.Weekdays,
  clientFeedbackModeId: ClientFeedbackMode.Simple,
  days: [
    {
      name: 'Подвижность и кор',
      when: 2,
      exercises: [
        repeat('Кошка-корова', 2, 10),
        repeat('Разворот грудного отдела на боку', 2, 8),
        repeat('Птица-собака', 3, 8),
        lift('Ягодичный мост', '3x12-15', 60),
        lift('Жим Паллофа', '3x10-12', 60),
        hold('Поза ребёнка', 2, 45),
      ],
    },
    {
      name: 'Сила без осевой нагрузки',
      when: 5,
      exercises: [
        lift('Жим ногами', '3x12-15', 90, { note: 'Таз не отрывать от спинки.' }),
        lift('Тяга горизонтального блока', '3x12-15', 90),
        lift('Жим от груди в тренажёре', '3x12-15', 90),
        repeat('Мёртвый жук', 3, 8),
        cardio('Эллипс', 15, [105, 125]),
      ],
    },
  ],
}

/**
 * The strength day takes place twice a week and the endurance day once. Weekly volume multiplies
 * sets by sessions, so '3x8-12' on the strength day counts as 6 sets a week and '2x10-12' as 4.
 * Changing `when` therefore changes the volume as well as the calendar.
 */
export const balance: PlanSeed = {
  name: '55+: сила и равновесие',
  splitId: 1,
  scheduleModeId: ScheduleMode.Frequency,
  clientFeedbackModeId: ClientFeedbackMode.Simple,
  days: [
    {
      name: 'Сила',
      when: 2,
      exercises: [
        lift('Приседания на скамью', '3x8-12', 90),
        lift('Тяга резины к поясу', '3x10-12', 60),
        lift('Жим от груди в тренажёре', '2x10-12', 90, { instead: ['Отжимания с колен'] }),
        lift('Подъём на носки на одной ноге', '2x8-12', 60),
        hold('Стойка на одной ноге', 3, 20),
      ],
    },
    {
      name: 'Выносливость',
      when: 1,
      exercises: [
        cardio('Велотренажёр в ровном темпе', 20, [95, 120]),
        repeat('Круги плечами', 2, 10),
        hold('Растяжка икр у стены', 2, 30),
        repeat('Дыхание животом лёжа', 1, 12),
      ],
    },
  ],
}

/**
 * The only plan here with advanced feedback. In the interval run the minutes are for one interval:
 * 4 minutes and a count of 5 give 5 sets of 240 seconds, each with 120 seconds of rest. The last
 * day has weekday 0, which is a real day and not a missing value. It still comes fourth, because
 * the order follows the list and not the weekday.
 */
export const runAndLift: PlanSeed = {
  name: 'Бег и сила',
  splitId: 5,
  scheduleModeId: ScheduleMode.Weekdays,
  clientFeedbackModeId: ClientFeedbackMode.Advanced,
  days: [
    {
      name: 'Интервалы',
      when: 2,
      exercises: [
        cardio('Интервальный бег', 4, [155, 172], { count: 5, restSeconds: 120 }),
        hold('Растяжка икр у стены', 2, 40),
        repeat('Прокатка икр на ролике', 1, 12),
      ],
    },
    {
      name: 'Ноги и кор',
      when: 4,
      exercises: [
        lift('Приседания со штангой', '4x5-6', 150),
        lift('Румынская тяга на одной ноге', '3x8-10', 90),
        lift('Подъём на носки на одной ноге', '3x12-15', 60),
        hold('Боковая планка', 3, 35),
      ],
    },
    {
      name: 'Длинный бег',
      when: 6,
      exercises: [
        cardio('Бег на улице', 65, [130, 148]),
        hold('Растяжка сгибателей бедра в выпаде', 2, 45),
      ],
    },
    {
      name: 'Верх',
      when: 0,
      exercises: [
        lift('Подтягивания прямым хватом', '4x5-8', 120),
        lift('Жим гантелей лёжа', '4x8-10', 90),
        lift('Тяга в рычажном тренажёре', '3x8-12', 90),
      ],
    },
  ],
}

/**
 * A single day done three times a week, so an exercise with 4 sets adds up to 12 sets a week. The
 * first block is a superset written on one line. The burpees last one minute in each of 6 sets,
 * with 45 seconds between them.
 */
export const onTheRoad: PlanSeed = {
  name: 'В поездке: резина и свой вес',
  splitId: 5,
  scheduleModeId: ScheduleMode.Frequency,
  clientFeedbackModeId: ClientFeedbackMode.Simple,
  days: [
    {
      name: 'Номер в гостинице',
      when: 3,
      exercises: [
        [lift('Отжимания от пола', '4x10-15', 30), lift('Тяга резины сверху', '4x12-15', 60)],
        lift('Боковые выпады', '3x10-12', 60),
        lift('Лодочка', '3x12-15', 45),
        cardio('Бёрпи', 1, [140, 165], { count: 6, restSeconds: 45 }),
      ],
    },
  ],
}

/** An unfinished plan with empty days. */
export const unfinished: PlanSeed = {
  name: 'Сушка к лету',
  splitId: 3,
  scheduleModeId: ScheduleMode.Weekdays,
  clientFeedbackModeId: ClientFeedbackMode.Simple,
  days: [
    { name: 'Толкай', when: 1, exercises: [] },
    { name: 'Тяни', when: 3, exercises: [] },
    { name: 'Ноги', when: 5, exercises: [] },
  ],
}
