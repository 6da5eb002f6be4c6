/*
 * Describes the wizard's steps in their order, each with its texts and, where needed, a check of
 * the entries that belong to it. The checks only read the entries and return messages by field.
 */
import { findFigureFault } from '@/domain/client'
import { MACRO_FIELDS, macroBoundError } from '@/domain/macroTargets'
import { findMissingChoice } from '@/programs/programDraft'

import type { Entries } from './entries'

/**
 * A field without a fault may still be present with the value undefined, so look at the values of
 * the result, not at its keys.
 */
interface Step {
  label: string
  description: string
  /** Errors that block the next step, in addition to those that number fields show by themselves. */
  findFaults?: (entries: Entries) => Partial<Record<keyof Entries, string>>
}

export const CLIENT_INVITE_STEPS: readonly Step[] = [
  {
    label: 'Контакты',
    description: 'Имя и контактные данные',
    findFaults: ({ firstName, age, height, startWeight }) => ({
      firstName: firstName.trim() ? undefined : 'Обязательное поле',
      age: findFigureFault('age', age),
      height: findFigureFault('height', height),
      startWeight: findFigureFault('startWeight', startWeight),
    }),
  },
  { label: 'Цель', description: 'Цель и уровень клиента' },
  {
    label: 'Программа',
    description: 'Тренировочная программа',
    findFaults: ({ programWay, program }) => ({ program: findMissingChoice(programWay, program) }),
  },
  {
    label: 'Питание',
    description: 'План питания',
    // Shows one message for the whole group: the first fault in the order of `MACRO_FIELDS`. A
    // skipped plan is not checked, whatever its fields contain.
    findFaults: ({ isNutritionSkipped, nutrition }) => ({
      nutrition: isNutritionSkipped
        ? undefined
        : MACRO_FIELDS.map((name) => macroBoundError(name, nutrition[name])).find(Boolean),
    }),
  },
  {
    label: 'Шаблоны',
    description: 'Чек-ин для клиента',
    // Either a template or the skip is enough.
    findFaults: ({ isCheckinSkipped, checkin }) => ({
      checkin:
        isCheckinSkipped || checkin.templateId
          ? undefined
          : 'Выберите шаблон или пропустите настройку',
    }),
  },
  { label: 'Отправка', description: 'Проверка и отправка' },
]
