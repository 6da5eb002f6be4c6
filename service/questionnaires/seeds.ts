/*
 * Fills three tables with sample records: questionnaire templates, clients' answers and
 * registration photos. Templates and responses draw on the same question arrays: a template copies
 * the questions and numbers them, while a response copies just the question texts, matched by
 * position. The clients must already be stored, because a response without a stored client is
 * skipped. Each stored response is then handed to noteQuestionnaire together with its client.
 */
import type { Question } from '@/domain/questionnaire'

import { addDays } from '../dates'
import { idFor } from '../ids'
import { noteQuestionnaire } from '../notifications/events'
import { clients } from '../people'
import { figureKey } from '../progress/seeds/pictures'
import { clientId, trainerId } from '../seeds/person'
import {
  questionnaireResponses,
  questionnaireTemplates,
  registrationPhotos,
} from './questionnaires'

/**
 * The order is left out because it follows from the position in the array, and is added when a
 * template is stored.
 */
type QuestionSeed = Omit<Question, 'order'>

/**
 * Answers are matched to these questions by index, so inserting or moving a question shifts the
 * texts beside the existing answers. The optional question stands last, which lets a response with
 * five answers simply end before it.
 */
const start: QuestionSeed[] = [
  { text: 'Чего хотите добиться и к какому сроку?', typeId: 1, required: true },
  {
    text: 'Сколько вы уже тренируетесь?',
    typeId: 3,
    required: true,
    options: ['Начинаю с нуля', 'Меньше года', 'От года до трёх лет', 'Больше трёх лет'],
  },
  {
    text: 'Что есть для тренировок?',
    typeId: 4,
    required: true,
    options: ['Зал', 'Гантели', 'Резиновые петли', 'Только коврик'],
  },
  { text: 'Сколько раз в неделю готовы заниматься?', typeId: 5, required: true },
  { text: 'Травмы, операции и всё, о чём тренеру стоит знать', typeId: 2, required: true },
  { text: 'Когда в последний раз были на диспансеризации?', typeId: 6, required: false },
]

const food: QuestionSeed[] = [
  { text: 'Как обычно проходит день: сон, работа, еда?', typeId: 2, required: true },
  { text: 'Чего не едите?', typeId: 1, required: false },
  { text: 'Сколько раз в неделю едите не дома?', typeId: 5, required: false },
]

/** A template without answers. */
const comeback: QuestionSeed[] = [
  { text: 'Сколько длился перерыв?', typeId: 1, required: true },
  { text: 'Что помешало заниматься?', typeId: 2, required: false },
]

interface ResponseSeed {
  client: string
  questions: QuestionSeed[]
  /** In the order of the questions. */
  answers: string[]
  /** When the answers were sent. Default: on the day of the sign-up. */
  daysAgo?: number
  /** The index of the question whose text is missing. */
  lost?: number
}

/**
 * The position in this list becomes part of the response id, which keeps two responses of one
 * client apart. Moving an entry therefore changes its id.
 */
const responses: ResponseSeed[] = [
  {
    client: 'anna',
    questions: start,
    answers: [
      'Минус 6 кг к отпуску и не бояться свободных весов',
      'От года до трёх лет',
      'Зал, Резиновые петли',
      '4',
      'Плечи очень подвижные, однажды был подвывих.\nПоясница устаёт, если долго сижу.',
    ],
  },
  {
    client: 'stepan',
    questions: start,
    answers: [
      'Набрать 5 кг и подтянуться десять раз',
      'Начинаю с нуля',
      'Зал',
      '3',
      'Ничего, здоров',
      '2025-05-18',
    ],
  },
  {
    client: 'evgenia',
    questions: start,
    answers: [
      'Подтянуть тело, не теряя выносливости',
      'Меньше года',
      'Гантели, Только коврик',
      '3',
      'Астма, ингалятор всегда с собой',
    ],
  },
  {
    client: 'evgenia',
    questions: food,
    answers: ['Подъём в 6:30, офис до 18, ужинаю поздно', 'Рыбу и грибы', '5'],
    daysAgo: 9,
  },
  {
    client: 'nikita',
    questions: start,
    answers: ['Стать сильнее', 'Начинаю с нуля', 'Зал', '4', 'В детстве ломал ключицу'],
    lost: 4,
  },
]

const templates = [
  { trainer: 'marina', name: 'Стартовая анкета', questions: start },
  { trainer: 'marina', name: 'Питание и режим дня', questions: food },
  { trainer: 'marina', name: 'Возвращение после перерыва', questions: comeback },
  { trainer: 'timur', name: 'Стартовая анкета', questions: start },
] as const

export function seedQuestionnaires(today: string): void {
  // The trainer is part of the id because both trainers have a template of the same name. Creation
  // dates are 12 days apart: index 0 gives 148 days before today, index 3 gives 36 - 148, so 112
  // days before.
  for (const [index, { trainer, name, questions }] of templates.entries()) {
    questionnaireTemplates.put({
      id: idFor('questionnaire', trainer, name),
      trainerId: trainerId(trainer),
      name,
      questions: questions.map((question, place) => ({ ...question, order: place + 1 })),
      createdOnUtc: `${addDays(today, 12 * index - 148)}T09:30:00.000Z`,
    })
  }
  // A response with daysAgo 9 is dated nine days before today; without daysAgo it takes the moment
  // when the client was created. With lost 4, the fifth answer keeps its text but gets no question
  // text.
  for (const [index, { client, questions, answers, daysAgo, lost }] of responses.entries()) {
    const person = clients.get(clientId(client))
    if (!person) continue
    const id = idFor('questionnaire response', client, index)
    // The answer ids are derived from the response id and the position, so equal positions in
    // different responses don't share an id.
    const response = questionnaireResponses.put({
      id,
      clientId: person.id,
      submittedOnUtc: daysAgo ? `${addDays(today, -daysAgo)}T18:05:00.000Z` : person.createdOnUtc,
      answers: answers.map((answerText, place) => ({
        id: idFor(id, place),
        questionText: place === lost ? undefined : questions[place]?.text,
        answerText,
      })),
    })
    noteQuestionnaire(person, response)
  }
  // The record has the client's own id, so there is one set of photos for each client, with one
  // key for each of the poses 1 to 3.
  for (const client of ['anna', 'stepan']) {
    const storageKeys = [1, 2, 3].map((pose) => figureKey(client, pose, 0))
    registrationPhotos.put({ id: clientId(client), storageKeys })
  }
}
