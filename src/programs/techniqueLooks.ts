import { IntensityTechnique, type SpecialTechnique } from '@/domain/technique'

interface TechniqueLook {
  /** The badge beside the exercise's name. */
  mark: string
  text: string
  tint: string
  /** Classes of a set's badge. */
  solid: string
  /** Classes of the line above the first set. */
  rule: string
}

export const TECHNIQUE_LOOKS: Readonly<Record<SpecialTechnique, TechniqueLook>> = {
  [IntensityTechnique.DropSet]: {
    mark: 'ДС',
    text: 'text-drop-set',
    tint: 'bg-drop-set/10',
    solid: 'bg-drop-set text-canvas',
    rule: 'border-t-2 border-drop-set',
  },
  [IntensityTechnique.MyoReps]: {
    mark: 'М',
    text: 'text-myo-reps',
    tint: 'bg-myo-reps/10',
    solid: 'bg-myo-reps text-canvas',
    rule: 'border-t-2 border-myo-reps',
  },
}
