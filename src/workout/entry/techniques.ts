import { IntensityTechnique } from '@/domain/prescription'

/** How a set of each technique is marked, and what its mark tells. */
export const TECHNIQUE_MARKS = {
  [IntensityTechnique.DropSet]: {
    title: 'Дроп-сет:',
    text: 'снизьте вес на 20-30% без отдыха и продолжайте до отказа',
    empty: 'bg-drop-set/10 text-drop-set',
    filled: 'bg-drop-set text-canvas',
  },
  [IntensityTechnique.MyoReps]: {
    title: 'Мио:',
    text: 'мини-серия 3-5 повторов с 5-10 сек отдыхом',
    empty: 'bg-myo-reps/10 text-myo-reps',
    filled: 'bg-myo-reps text-canvas',
  },
}
