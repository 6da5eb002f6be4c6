/*
 * Seeds the poses, the general ones without an owner.
 */
import { trainerId } from '../../seeds/person'
import { poses } from '../progress'

const EVERYBODYS = ['Спереди', 'Сбоку', 'Сзади']
/** No photo exists in the last pose. */
const MARINAS = ['Пресс', 'Спина', 'Ноги']

export function seedPoses(): void {
  for (const [index, name] of [...EVERYBODYS, ...MARINAS].entries()) {
    // Counting from 1 makes the first five match FRONT to LOWER_BACK in pictures.ts, so the names'
    // order matters.
    const poseId = index + 1
    const owner = EVERYBODYS.includes(name) ? null : trainerId('marina')
    poses.put({ id: String(poseId), poseId, name, displayOrder: poseId, trainerId: owner })
  }
}
