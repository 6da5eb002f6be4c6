import { IntensityTechnique, type SpecialTechnique } from '@/domain/technique'

interface Explanation {
  title: string
  text: string
}

interface TechniqueWords {
  /** The badge beside the name of an exercise that uses the technique. */
  mark: string
  question: string
  exercise: Explanation
  set: Explanation
  /** The word for one more set, on the button that adds it. */
  added: string
}

/** The texts that explain each technique to the athlete. */
export const TECHNIQUE_WORDS: Readonly<Record<SpecialTechnique, TechniqueWords>> = {
  [IntensityTechnique.DropSet]: {
    mark: 'ДС',
    question: 'Что такое дроп-сет',
    exercise: {
      title: 'Дроп-сет:',
      text: 'выполните подход до отказа, снизьте вес на 20-30% без отдыха и продолжайте до отказа',
    },
    set: {
      title: 'Дроп-сет:',
      text: 'снизьте вес на 20-30% без отдыха и продолжайте до отказа',
    },
    added: 'Дроп',
  },
  [IntensityTechnique.MyoReps]: {
    mark: 'Мио',
    question: 'Что такое мио-повторения',
    exercise: {
      title: 'Мио-повторения:',
      text: 'активационный подход (A) до отказа, затем мини-серии (M) по 3-5 повторов с 5-10 сек отдыхом',
    },
    set: { title: 'Мио:', text: 'мини-серия 3-5 повторов с 5-10 сек отдыхом' },
    added: 'Мини-подход',
  },
}
