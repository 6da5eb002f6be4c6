/*
 * Decides which steps the join form has and what is wrong with the entries of each. A step pairs
 * its view with `findFaults`, which gets the entries and the form and returns messages by field,
 * undefined where nothing is wrong. The account step is bundled, while the others load on demand.
 */
import { findFigureFault } from '@/domain/client'
import type { PublicOnboardingForm } from '@/domain/onboarding'
import { createPartOnDemand } from '@/ui/partOnDemand'

import { findAccountFaults, findConsentFaults } from '../sign-up/account'
import AccountStep from './AccountStep.vue'
import { findAnswerFaults } from './answers'
import type { JoinEntries } from './useJoinForm'

/**
 * Shared by the views and the prefetch, so both import the same modules and a prefetched one isn't
 * fetched twice.
 */
const loadLater = {
  photos: () => import('./PhotoGuideStep.vue'),
  questions: () => import('./QuestionnaireStep.vue'),
  review: () => import('./ReviewStep.vue'),
}

const STEPS = {
  account: {
    view: AccountStep,
    findFaults: (entered: JoinEntries) => ({
      firstName: entered.firstName.trim() ? undefined : 'Укажите имя',
      age: findFigureFault('age', entered.age),
      height: findFigureFault('height', entered.height),
      startWeight: findFigureFault('startWeight', entered.startWeight),
      ...findAccountFaults(entered),
    }),
  },
  photos: { view: createPartOnDemand(loadLater.photos), findFaults: () => ({}) },
  questions: {
    view: createPartOnDemand(loadLater.questions),
    findFaults: ({ answers }: JoinEntries, { questions = [] }: PublicOnboardingForm) =>
      findAnswerFaults(questions, answers),
  },
  review: { view: createPartOnDemand(loadLater.review), findFaults: findConsentFaults },
}

/**
 * Gives two to four steps. A step's position depends on the form: without a photo guide, the
 * questions come second.
 */
export const listSteps = ({ photoGuide, questions = [] }: PublicOnboardingForm) => [
  STEPS.account,
  ...(photoGuide ? [STEPS.photos] : []),
  ...(questions.length > 0 ? [STEPS.questions] : []),
  STEPS.review,
]

/**
 * Prefetches the later steps while the first one is filled in; failed ones are loaded again when opened.
 */
export function fetchLaterSteps(): void {
  // Not awaited; the empty handler keeps a failed prefetch from surfacing as an unhandled
  // rejection.
  for (const load of Object.values(loadLater)) load().catch(() => undefined)
}
