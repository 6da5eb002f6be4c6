/*
 * Checks how drafts shed blank rows on their way to the service, and which fault is reported for
 * them.
 */
import { expect, test } from 'vitest'

import { findFaults, tidy, toContent, type QuestionnaireDraftQuestion } from './values'

/**
 * Type 4 takes options, which the cases rely on; types 1 and 5 don't.
 */
const ask = (question: Partial<QuestionnaireDraftQuestion>) => ({
  name: 'Старт',
  questions: [{ text: 'Опыт', typeId: 4, required: false, options: [], ...question }],
})

// `tidy` keeps a list of blanks only, which `toContent` then filters to `[]`; a list without rows
// leaves the key out.
test.each([
  [{ options: ['Есть', '', ' '] }, ['Есть']],
  [{ options: ['', ' '] }, []],
  [{}, undefined],
  [{ typeId: 1, options: ['Есть'] }, undefined],
])('%o is asked with the options %o', (question, options) => {
  expect(toContent(tidy(ask(question))).questions[0]?.options).toEqual(options)
})

test.each([
  [{ required: true, options: [' '] }, 'Добавьте хотя бы один вариант'],
  [{ required: true, options: ['Есть'] }, undefined],
  [{ required: true, typeId: 5 }, undefined],
  [{ options: [' '] }, undefined],
  [{ text: ' ', required: true }, 'Добавьте хотя бы один вопрос'],
])('what is wrong with %o: %s', (question, fault) => {
  expect(findFaults(ask(question)).questions).toBe(fault)
})
