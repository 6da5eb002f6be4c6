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

const TYPES_WITH_OPTIONS: readonly number[] = [QuestionType.MultipleChoice, QuestionType.Checkbox]

/** Whether people choose their answer instead of writing it. */
export const hasOptions = (typeId: number): boolean => TYPES_WITH_OPTIONS.includes(typeId)

export interface Question {
  text: string
  typeId: number
  order: number
  required: boolean
  options?: string[]
}

export interface NewQuestionnaireTemplate {
  name: string
  questions: Question[]
}

/** What new clients are asked when they sign up, as the trainer edits it. */
export interface QuestionnaireTemplate extends NewQuestionnaireTemplate {
  id: string
}

export interface QuestionnaireTemplateSummary {
  id: string
  name: string
  createdOnUtc: string
  questionCount: number
}

export interface QuestionnaireResponse {
  submittedOnUtc: string
  answers: {
    id: string
    /** Missing when the question was deleted from the template. */
    questionText?: string
    answerText: string
  }[]
}

/** A client's answers from the sign-up. */
export interface QuestionnaireResponses {
  /** The newest first. */
  responses: QuestionnaireResponse[]
  onboardingPhotoUrls: string[]
}
