import {
  hasOptions,
  QuestionType,
  type NewQuestionnaireTemplate,
  type Question,
  type QuestionnaireTemplate,
} from '@/domain/questionnaire'

/** The order is the index in the list. Options are kept when the type is changed to one without options. */
export type QuestionnaireDraftQuestion = Required<Omit<Question, 'order'>>

export interface QuestionnaireValues {
  name: string
  questions: QuestionnaireDraftQuestion[]
}

export const createQuestion = (): QuestionnaireDraftQuestion => ({
  text: '',
  typeId: QuestionType.ShortText,
  required: false,
  options: [],
})

export function toValues(template?: QuestionnaireTemplate): QuestionnaireValues {
  if (!template) return { name: '', questions: [{ ...createQuestion(), required: true }] }
  return {
    name: template.name,
    questions: template.questions.map(({ text, typeId, required, options = [] }) => ({
      text,
      typeId,
      required,
      options,
    })),
  }
}

const isFilled = (text: string): boolean => text.trim() !== ''

/** Removes empty rows; returns all if every row is empty. */
function dropBlank<Row>(rows: Row[], toText: (row: Row) => string): Row[] {
  const filled = rows.filter((row) => isFilled(toText(row)))
  return filled.length > 0 ? filled : rows
}

export const tidy = ({ name, questions }: QuestionnaireValues): QuestionnaireValues => ({
  name,
  questions: dropBlank(questions, ({ text }) => text).map((question) => ({
    ...question,
    options: dropBlank(question.options, (option) => option),
  })),
})

/** A required question without options blocks the sign-up form. */
export const lacksOptions = ({ text, typeId, required, options }: QuestionnaireDraftQuestion) =>
  isFilled(text) && required && hasOptions(typeId) && !options.some(isFilled)

export function findFaults({ name, questions }: QuestionnaireValues) {
  const isAnyAsked = questions.some(({ text }) => isFilled(text))
  return {
    name: isFilled(name) ? undefined : 'Введите название анкеты',
    questions: !isAnyAsked
      ? 'Добавьте хотя бы один вопрос'
      : questions.some(lacksOptions)
        ? 'Добавьте хотя бы один вариант'
        : undefined,
  }
}

/** The template as it is sent to the service. */
export const toContent = ({ name, questions }: QuestionnaireValues): NewQuestionnaireTemplate => ({
  name: name.trim(),
  questions: questions.map(({ text, options, ...question }, index) => ({
    text: text.trim(),
    ...question,
    order: index + 1,
    ...(hasOptions(question.typeId) &&
      options.length > 0 && {
        options: options.filter(isFilled).map((option) => option.trim()),
      }),
  })),
})
