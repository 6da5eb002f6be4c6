/*
 * Turns the scroll progress into a training program that fills up block by block. `revealBlocks`
 * gives one visibility for each entry of `blocks`, and `countVolume` matches these by index and
 * sums the sets by muscle group. The order of `blocks` is therefore the order of appearance.
 */
import { clamp01, ramp } from '../ramp'

export interface Block {
  name: string
  sets: string
  group: string
  /**
   * `countVolume` uses this number and not the text in `sets`, so the two must be changed
   * together.
   */
  setCount: number
  secondary: string[]
}

export const blocks: Block[] = [
  {
    name: 'Жим лёжа',
    sets: '4×8 @RIR2',
    group: 'Грудь',
    setCount: 4,
    secondary: ['Трицепс', 'Передние дельты'],
  },
  {
    name: 'Тяга в наклоне',
    sets: '4×8 @RIR2',
    group: 'Спина',
    setCount: 4,
    secondary: ['Бицепс', 'Задние дельты'],
  },
  {
    name: 'Приседания',
    sets: '5×6 @RIR2',
    group: 'Ноги',
    setCount: 5,
    secondary: ['Ягодицы', 'Разгибатели спины'],
  },
  { name: 'Жим стоя', sets: '3×10 @RIR2', group: 'Плечи', setCount: 3, secondary: ['Трицепс'] },
  { name: 'Подтягивания', sets: '3×12', group: 'Спина', setCount: 3, secondary: ['Бицепс'] },
]

/** The visibility of each block from 0 to 1. */
export function revealBlocks(p: number): number[] {
  const buildP = ramp(p, 0.05, 0.9)
  // The blocks appear one after another. At `p` = 0.39, `buildP` is 0.4 and the product 2, so the
  // first two blocks are at 1 and the others at 0.
  return blocks.map((_, index) => clamp01(buildP * blocks.length - index))
}

/** Sets by muscle group in descending order. A secondary muscle group counts half a set. */
export function countVolume(reveals: number[]): {
  groups: { name: string; volume: number }[]
  total: number
} {
  // Holds unrounded sums, since a partly revealed block adds fractions of a set.
  const volumes = new Map<string, number>()
  const add = (group: string, sets: number) => volumes.set(group, (volumes.get(group) ?? 0) + sets)

  for (const [index, { group, setCount, secondary }] of blocks.entries()) {
    const sets = setCount * (reveals[index] ?? 0)
    if (sets === 0) continue
    add(group, sets)
    for (const helper of secondary) add(helper, sets / 2)
  }

  // Groups and total are rounded separately, so the total can differ from the sum of the groups
  // shown. Volumes of 0.47, 0.24 and 0.24 all round to 0 and disappear, but their total is 1.
  return {
    groups: [...volumes]
      .map(([name, volume]) => ({ name, volume: Math.round(volume) }))
      .filter(({ volume }) => volume > 0)
      .sort((one, other) => other.volume - one.volume),
    total: Math.round([...volumes.values()].reduce((sum, volume) => sum + volume, 0)),
  }
}
