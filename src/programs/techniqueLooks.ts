import { IntensityTechnique, type SpecialTechnique } from '@/domain/technique'

interface TechniqueLook {
  /** Beside the name of an exercise that uses it. */
  mark: string
  text: string
  tint: string
  /** On the badge of a set. */
  solid: string
  /** Above the first of its sets. */
  rule: string
}

/** How the sets of a technique differ from plain ones. */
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
