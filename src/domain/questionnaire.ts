import type { Labels } from './labels'

export const QuestionType = { ShortText: 1, MultipleChoice: 3, Checkbox: 4 } as const

export const QUESTION_TYPE_LABELS: Labels = {
  1: 'Короткий текст',
  2: 'Длинный текст',
  3: 'Множественный выбор',
  4: 'Чекбоксы',
  5: 'Число',
  6: 'Дата',
}
