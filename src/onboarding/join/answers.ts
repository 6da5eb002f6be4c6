import { formatDateWithYear } from '@/core/format'
import type { PublicQuestion } from '@/domain/onboarding'
import { writeNumber } from '@/domain/typedNumbers'

/** By question; several ticked options are a list, since one may have a comma of its own. */
export type Answers = Record<string, string | string[]>

export function toAnswerText(answer: Answers[string] = ''): string {
  return Array.isArray(answer) ? answer.join(', ') : answer
}

export const findAnswerFaults = (questions: readonly PublicQuestion[], answers: Answers) =>
  Object.fromEntries(
    questions.map(({ id, required }) => {
      const isMissing = required && toAnswerText(answers[id]).trim() === ''
      return [id, isMissing ? 'Ответьте на этот вопрос' : undefined]
    }),
  )

export const listAnswers = (questions: readonly PublicQuestion[], answers: Answers) =>
  questions.flatMap((question) => {
    const text = toAnswerText(answers[question.id])
    return text.trim() === '' ? [] : [{ question, text }]
  })

/** As people write it. */
export function showAnswer({ type }: PublicQuestion, text: string): string {
  if (type === 'Date') return formatDateWithYear(text)
  return type === 'Number' ? writeNumber(Number(text)) : text
}
