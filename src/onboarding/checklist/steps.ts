/*
 * Defines the onboarding checklist and merges the service's progress into it. Phases, order and
 * texts come from the constants here; the service contributes just the weight and the done flag of
 * a step. The next step is picked from the same merged phases that are displayed, so the hint and
 * the list can't disagree.
 */
import type { OnboardingProgress, OnboardingStepKey } from '@/domain/onboarding'

/**
 * The fixed part of a step, the same for everyone.
 */
interface StepText {
  title: string
  description: string
  /** The page on which the step is done. */
  route: string
  /**
   * Label of the link that leads to `route`.
   */
  ctaLabel: string
}

/**
 * A step's texts joined with its progress. The weight is 0 if the service doesn't list the step.
 */
export interface OnboardingStepView extends StepText {
  key: string
  weight: number
  done: boolean
}

/**
 * The counts are numbers of steps and ignore their weights.
 */
export interface OnboardingPhaseView {
  key: string
  title: string
  steps: OnboardingStepView[]
  completedCount: number
  totalCount: number
}

/** The phases and their steps in the order shown. */
export const ONBOARDING_PHASES: Readonly<Record<string, [string, OnboardingStepKey[]]>> = {
  setup: ['Подготовка', ['profile', 'program']],
  'first-client': ['Первый клиент', ['client', 'program-assigned', 'schedule']],
  activation: ['Запуск работы', ['client-active', 'progress', 'feedback']],
}

/**
 * The type demands a text for every step key, but not a place in a phase: a key missing in
 * `ONBOARDING_PHASES` compiles and is not shown.
 */
export const ONBOARDING_STEPS: Readonly<Record<OnboardingStepKey, StepText>> = {
  profile: {
    title: 'Настройте профиль',
    description: 'Загрузите аватар — клиенты будут видеть его в приложении',
    route: '/settings',
    ctaLabel: 'Настроить',
  },
  program: {
    title: 'Создайте программу тренировок',
    description: 'Добавьте тренировочный день и минимум 3 упражнения из библиотеки',
    route: '/programs/new',
    ctaLabel: 'Создать программу',
  },
  client: {
    title: 'Добавьте клиента',
    description: 'Создайте карточку клиента или отправьте ссылку-приглашение',
    route: '/clients/invite',
    ctaLabel: 'Добавить клиента',
  },
  'program-assigned': {
    title: 'Назначьте программу клиенту',
    description: 'Привяжите готовую программу к клиенту — это запустит тренировочный цикл',
    route: '/clients',
    ctaLabel: 'Назначить',
  },
  schedule: {
    title: 'Настройте расписание чек-инов',
    description: 'Задайте периодичность чек-инов, чтобы отслеживать прогресс клиента',
    route: '/clients',
    ctaLabel: 'Настроить',
  },
  'client-active': {
    title: 'Клиент принял приглашение',
    description: 'Клиент перешёл по ссылке и зарегистрировался в системе',
    route: '/clients',
    ctaLabel: 'Проверить',
  },
  progress: {
    title: 'Первая запись прогресса',
    description: 'Клиент записал тренировку, взвесился или отправил чек-ин',
    route: '/results',
    ctaLabel: 'Посмотреть',
  },
  feedback: {
    title: 'Дайте обратную связь',
    description: 'Ответьте на тренировку или чек-ин клиента — покажите, что вы рядом',
    route: '/results',
    ctaLabel: 'Ответить',
  },
}

/** Steps missing in the service's answer count as open; steps unknown to this version are left out. */
export function buildOnboardingPhases(
  progress: OnboardingProgress | undefined,
): OnboardingPhaseView[] {
  // Without an answer there are no phases, rather than phases full of open steps.
  if (!progress) return []
  // If the service lists a key twice, the later entry wins.
  const known = new Map(progress.steps.map((step) => [step.key, step]))
  return Object.entries(ONBOARDING_PHASES).map(([key, [title, stepKeys]]) => {
    const steps = stepKeys.map((stepKey) => {
      // The defaults cover both a missing step and a step without these fields. Without
      // 'program-assigned' in the answer, that step gets weight 0 and done false.
      const { weight = 0, done = false } = known.get(stepKey) ?? {}
      return { key: stepKey, ...ONBOARDING_STEPS[stepKey], weight, done }
    })
    const completedCount = steps.filter(({ done }) => done).length
    return { key, title, steps, completedCount, totalCount: steps.length }
  })
}

/**
 * The order of the phases decides, not the weight: with 'profile', 'program' and 'schedule' done,
 * the next step is 'client'. Null means either that all steps are done or that there is no
 * progress yet, so callers have to tell these apart themselves.
 */
export const pickNextOnboardingStep = (
  progress: OnboardingProgress | undefined,
): OnboardingStepView | null =>
  buildOnboardingPhases(progress)
    .flatMap(({ steps }) => steps)
    .find(({ done }) => !done) ?? null
