import type { PublicQuestion, PublicQuestionType } from '@/domain/onboarding'

import { idFor } from '../ids'
import { questionnaireTemplates } from '../questionnaires/questionnaires'

const TYPES: Record<number, PublicQuestionType> = {
  1: 'ShortText',
  2: 'LongText',
  3: 'MultipleChoice',
  4: 'Checkbox',
  5: 'Number',
  6: 'Date',
}

/** The id is derived from the text, so a changed question counts as a new one. */
export function questionsOf(templateId: string | null): PublicQuestion[] {
  const { questions = [] } = questionnaireTemplates.get(templateId ?? '') ?? {}
  return questions.map(({ text, typeId, order, required, options = [] }) => ({
    id: idFor('question', templateId ?? '', order, text),
    text,
    type: TYPES[typeId] ?? 'ShortText',
    required,
    options,
  }))
}
