/*
 * Checks which answers are sent and which are reported as faults.
 */
import { expect, test } from 'vitest'

import type { PublicQuestion } from '@/domain/onboarding'

import { findAnswerFaults, listAnswers } from './answers'

/**
 * The id doubles as the text, which keeps the expected values readable.
 */
const ask = (id: string, type: PublicQuestion['type'], required = true): PublicQuestion => ({
  id,
  text: id,
  type,
  required,
  options: [],
})

test('only what was answered is sent, in the order of the questions', () => {
  const questions = [
    ask('where', 'Checkbox'),
    ask('goal', 'ShortText'),
    ask('injuries', 'LongText', false),
    ask('days', 'Checkbox'),
  ]
  // The keys are in another order than the questions, and one option contains a comma. Blank text
  // and an empty choice count as unanswered.
  const answers = { days: [], goal: '  ', where: ['Дома, без ничего', 'Зал'], injuries: '' }
  expect(listAnswers(questions, answers).map(({ text }) => text)).toEqual(['Дома, без ничего, Зал'])
  const faults = Object.entries(findAnswerFaults(questions, answers))
  // Each question has an entry, undefined without a fault; 'injuries' is empty but optional.
  expect(faults.filter(([, fault]) => fault).map(([id]) => id)).toEqual(['goal', 'days'])
})

test('a date of birth needs the whole year', () => {
  const questions = [ask('short', 'Date'), ask('whole', 'Date'), ask('none', 'Date', false)]
  const answers = { short: '0090-05-03', whole: '1990-05-03' }
  // `toEqual` ignores undefined entries, so 'whole' and 'none' must be free of faults.
  expect(findAnswerFaults(questions, answers)).toEqual({ short: 'Введите год полностью' })
})
