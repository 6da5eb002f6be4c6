import { formatDateWithYear } from '@/core/format'
import type { PublicQuestion } from '@/domain/onboarding'
import { writeNumber } from '@/domain/typedNumbers'

/** Answers by question id. Several options are an array, since an option may contain a comma. */
export type Answers = Record<string, string | string[]>

export function toAnswerText(answer: Answers[string] = ''): string {
  return Array.isArray(answer) ? answer.join(', ') : answer
}

function findAnswerFault({ type, required }: PublicQuestion, text: string): string | undefined {
  if (text === '' && required) {
    // Also for a typed text that is no number, such as "3-4".
    return type === 'Number' ? 'Введите число' : 'Ответьте на этот вопрос'
  }
  // Browsers take a typed "90" for the year 90.
  return type === 'Date' && text !== '' && text < '1900' ? 'Введите год полностью' : undefined
}

export const findAnswerFaults = (questions: readonly PublicQuestion[], answers: Answers) =>
  Object.fromEntries(
    questions.map((question) => {
      const text = toAnswerText(answers[question.id]).trim()
      return [question.id, findAnswerFault(question, text)]
    }),
  )

export const listAnswers = (questions: readonly PublicQuestion[], answers: Answers) =>
  questions.flatMap((question) => {
    const text = toAnswerText(answers[question.id])
    return text.trim() === '' ? [] : [{ question, text }]
  })

/** The answer as shown to people, e.g. dates in Russian form. */
export function showAnswer({ type }: PublicQuestion, text: string): string {
  if (type === 'Date') return formatDateWithYear(text)
  return type === 'Number' ? writeNumber(Number(text)) : text
}
